import { copyFileSync, mkdirSync } from 'node:fs';
import { join } from 'node:path';
import { type ConfigPlugin, withDangerousMod, withMainApplication } from 'expo/config-plugins';

const SOURCE = join(__dirname, 'android/SendOnce.java');
const BEFORE = 'loadReactNative(this)';

const withSource: ConfigPlugin = (config) =>
  withDangerousMod(config, [
    'android',
    (mod) => {
      const folder = join(mod.modRequest.platformProjectRoot, 'app/src/main/java/app/kestrava');
      mkdirSync(folder, { recursive: true });
      copyFileSync(SOURCE, join(folder, 'SendOnce.java'));
      return mod;
    },
  ]);

/** Keeps the phone's HTTP client from sending by itself what must arrive only once (`android/SendOnce.java`). */
const withSendOnce: ConfigPlugin = (config) =>
  withMainApplication(withSource(config), (mod) => {
    const { contents } = mod.modResults;
    if (!contents.includes(BEFORE)) throw new Error('MainApplication does not load React Native where it used to');
    if (!contents.includes('SendOnce')) {
      mod.modResults.contents = contents.replace(BEFORE, `SendOnce.install(this)\n    ${BEFORE}`);
    }
    return mod;
  });

export default withSendOnce;
