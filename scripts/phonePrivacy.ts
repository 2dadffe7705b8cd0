import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { AndroidConfig, type ConfigPlugin, withAndroidManifest, withDangerousMod } from 'expo/config-plugins';

const STORAGES = ['root', 'file', 'database', 'sharedpref', 'external'];
const DEVICE_STORAGES = ['device_root', 'device_file', 'device_database', 'device_sharedpref'];

const exclusions = [...STORAGES, ...DEVICE_STORAGES].map((domain) => `    <exclude domain="${domain}" />`).join('\n');

/** From Android 12 on, `allowBackup` does not stop a copy to a new phone. */
const EXTRACTION_RULES = `<?xml version="1.0" encoding="utf-8"?>
<data-extraction-rules>
  <cloud-backup>
${exclusions}
  </cloud-backup>
  <device-transfer>
${exclusions}
  </device-transfer>
</data-extraction-rules>
`;

const withExtractionRules: ConfigPlugin = (config) =>
  withDangerousMod(config, [
    'android',
    (mod) => {
      const folder = join(mod.modRequest.platformProjectRoot, 'app/src/main/res/xml');
      mkdirSync(folder, { recursive: true });
      writeFileSync(join(folder, 'data_extraction_rules.xml'), EXTRACTION_RULES);
      return mod;
    },
  ]);

const WRITE_STORAGE = 'android.permission.WRITE_EXTERNAL_STORAGE';
const SCREEN_SHARING = 'com.oney.WebRTCModule.MediaProjectionService';

/** Leaves nothing of the app in backups, and takes out what libraries declare beyond what the app uses. */
const withPhonePrivacy: ConfigPlugin = (config) =>
  withAndroidManifest(withExtractionRules(config), (mod) => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(mod.modResults);
    Object.assign(application.$, { 'android:dataExtractionRules': '@xml/data_extraction_rules' });

    // Up to Android 9 the camera and saving a photo ask for it.
    const { manifest } = mod.modResults;
    const others = (manifest['uses-permission'] ?? []).filter(({ $ }) => $['android:name'] !== WRITE_STORAGE);
    const writing = { 'android:name': WRITE_STORAGE, 'android:maxSdkVersion': '28' };
    manifest['uses-permission'] = [...others, { $: { ...writing, 'tools:replace': 'android:maxSdkVersion' } as never }];

    // Calls are audio only: no screen is shared.
    const services = (application.service ?? []).filter(({ $ }) => $['android:name'] !== SCREEN_SHARING);
    const service = { 'android:name': SCREEN_SHARING, 'tools:node': 'remove' };
    application.service = [...services, { $: service as never }];

    const activity = AndroidConfig.Manifest.getMainActivityOrThrow(mod.modResults);
    // Up to Android 9 another app could otherwise put a page of its own in this one's place, and ask for the PIN.
    activity.$['android:taskAffinity'] = '';

    // The plugin for shared text adds a filter for several files at once, which here has no type to accept.
    activity['intent-filter'] = activity['intent-filter']?.filter(
      ({ action }) => action?.[0]?.$['android:name'] !== 'android.intent.action.SEND_MULTIPLE',
    );
    return mod;
  });

export default withPhonePrivacy;
