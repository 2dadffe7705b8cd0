import { AndroidConfig, type ConfigPlugin, withAndroidManifest } from 'expo/config-plugins';

const SERVICE = {
  'android:name': 'app.kestrava.calls.CallService',
  'android:foregroundServiceType': 'microphone',
  'android:exported': 'false' as const,
};

/** Declares the service that keeps the microphone on while somebody talks and the app is away (`modules/call-service`). */
const withCallService: ConfigPlugin = (config) =>
  withAndroidManifest(
    AndroidConfig.Permissions.withPermissions(config, [
      'android.permission.FOREGROUND_SERVICE',
      'android.permission.FOREGROUND_SERVICE_MICROPHONE',
    ]),
    (mod) => {
      const application = AndroidConfig.Manifest.getMainApplicationOrThrow(mod.modResults);
      const others = (application.service ?? []).filter(({ $ }) => $['android:name'] !== SERVICE['android:name']);
      application.service = [{ $: SERVICE }, ...others];
      return mod;
    },
  );

export default withCallService;
