import { copyFileSync, mkdirSync } from 'node:fs';
import { join } from 'node:path';
import {
  AndroidConfig,
  type ConfigPlugin,
  withAndroidManifest,
  withDangerousMod,
  withGradleProperties,
  withMainActivity,
  withMainApplication,
} from 'expo/config-plugins';

const SOURCES = ['SendOnce.java', 'UrgentPushes.java', 'WebPages.java'];

/** Puts code before a line of a generated source, unless an earlier run has. */
function addBefore(source: string, line: string, code: string): string {
  const start = source.indexOf(line);
  if (start < 0) throw new Error(`The generated project has no line that begins with "${line}"`);
  const indent = source.slice(source.lastIndexOf('\n', start) + 1, start);
  return source.includes(code) ? source : `${source.slice(0, start)}${code}\n${indent}${source.slice(start)}`;
}

const withSources: ConfigPlugin = (config) =>
  withDangerousMod(config, [
    'android',
    (mod) => {
      const folder = join(mod.modRequest.platformProjectRoot, 'app/src/main/java/app/kestrava');
      mkdirSync(folder, { recursive: true });
      for (const name of SOURCES) copyFileSync(join(__dirname, 'android', name), join(folder, name));
      return mod;
    },
  ]);

const withApplication: ConfigPlugin = (config) =>
  withMainApplication(config, (mod) => {
    const { contents } = mod.modResults;
    const sending = addBefore(contents, 'loadReactNative(this)', 'SendOnce.install(this)');
    mod.modResults.contents = addBefore(sending, '// Packages that cannot be autolinked yet', 'add(WebPages())');
    return mod;
  });

/**
 * Android starts an app that it has ended with the intent that had opened it before: a push, a link or a shared text that
 * was dealt with long ago.
 */
const FORGET_OLD_INTENT =
  'if (savedInstanceState != null || intent.flags and android.content.Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY != 0) ' +
  'intent = android.content.Intent()';

/** The intent that such a start was made for follows before the script runs, which asks for the link in it later. */
const TAKE_NEW_INTENT = `override fun onNewIntent(intent: android.content.Intent) {
    setIntent(intent)
    super.onNewIntent(intent)
  }
`;

const withActivity: ConfigPlugin = (config) =>
  withMainActivity(config, (mod) => {
    // index.ts registers the root component under this name.
    const named = mod.modResults.contents.replace(
      /getMainComponentName\(\): String = "[^"]*"/,
      'getMainComponentName(): String = "CaveoApp"',
    );
    if (!named.includes('"CaveoApp"')) throw new Error('MainActivity names no root component');
    const forgetting = addBefore(named, 'super.onCreate(null)', FORGET_OLD_INTENT);
    mod.modResults.contents = addBefore(forgetting, 'override fun onCreate(', TAKE_NEW_INTENT);
    return mod;
  });

const URGENT_PUSHES = {
  'android:name': '.UrgentPushes',
  'android:exported': 'true' as const,
  // Only the push service has it: no other app can play a push.
  'android:permission': 'com.google.android.c2dm.permission.SEND',
};

const withManifest: ConfigPlugin = (config) =>
  withAndroidManifest(config, (mod) => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(mod.modResults);
    // On a phone in Arabic or Hebrew all pages would be mirrored around texts that run from the left.
    application.$['android:supportsRtl'] = 'false';
    const others = (application.receiver ?? []).filter(({ $ }) => $['android:name'] !== URGENT_PUSHES['android:name']);
    const action = [{ $: { 'android:name': 'com.google.android.c2dm.intent.RECEIVE' } }];
    application.receiver = [...others, { $: URGENT_PUSHES, 'intent-filter': [{ action }] }];
    return mod;
  });

const LOWEST = { type: 'property' as const, key: 'android.minSdkVersion', value: '26' };

/** Android 7 knows no notification channels: there a colleague's alarm would be silent. */
const withLowestAndroid: ConfigPlugin = (config) =>
  withGradleProperties(config, (mod) => {
    const others = mod.modResults.filter((line) => line.type !== 'property' || line.key !== LOWEST.key);
    mod.modResults = [...others, LOWEST];
    return mod;
  });

/** What the generated project's own sources have to do besides, and the sources in `android/`. */
const withAndroidSources: ConfigPlugin = (config) =>
  withLowestAndroid(withManifest(withActivity(withApplication(withSources(config)))));

export default withAndroidSources;
