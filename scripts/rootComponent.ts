import { type ConfigPlugin, withMainActivity } from 'expo/config-plugins';

/** The generated Android project asks for the root component by the name that index.ts registers it under. */
const withRootComponent: ConfigPlugin = (config) =>
  withMainActivity(config, (mod) => {
    const before = mod.modResults.contents;
    mod.modResults.contents = before.replace(
      /getMainComponentName\(\): String = "[^"]*"/,
      'getMainComponentName(): String = "CaveoApp"',
    );
    if (!mod.modResults.contents.includes('"CaveoApp"')) throw new Error('MainActivity names no root component');
    return mod;
  });

export default withRootComponent;
