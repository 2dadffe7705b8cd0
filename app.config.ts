import type { ExpoConfig } from 'expo/config';
import { APP_VERSION, APP_VERSION_CODE } from './src/base/version.ts';
import { shareLinkBase } from './src/base/website.ts';

const images = './src/assets/images';
const night = '#17141c';
const shareLink = new URL(shareLinkBase);

// Without the key of an older install, its messages cannot be read.
const { EXPO_PUBLIC_API_URL, EXPO_PUBLIC_AT_REST_BASE_KEY = '' } = process.env;
if (EXPO_PUBLIC_API_URL && !/^([0-9a-f]{64}|none)$/i.test(EXPO_PUBLIC_AT_REST_BASE_KEY)) {
  throw new Error(
    'EXPO_PUBLIC_AT_REST_BASE_KEY is missing: the 64 hexadecimal digits that older installs were built with, or "none" ' +
      'where there are none.',
  );
}

const config: ExpoConfig = {
  name: 'Kestrava',
  slug: 'kestrava',
  scheme: 'kestrava',
  version: APP_VERSION,
  orientation: 'portrait',
  userInterfaceStyle: 'automatic',
  icon: `${images}/kestrava-icon-512.png`,
  backgroundColor: night,
  platforms: ['android', 'web'],
  android: {
    package: 'app.kestrava',
    versionCode: APP_VERSION_CODE,
    allowBackup: false,
    adaptiveIcon: { foregroundImage: `${images}/adaptive-icon-foreground.png`, backgroundColor: night },
    permissions: [
      // Passport photo, face check, QR codes, photos for reports and messages.
      'android.permission.CAMERA',
      // Calls and voice notes.
      'android.permission.RECORD_AUDIO',
      // Without it the library that protects the window fails on Android 14.
      'android.permission.DETECT_SCREEN_CAPTURE',
      // The warning before a check-in runs out: without them the phone may show it up to an hour late. The first is for
      // Android 12, the second for newer ones.
      'android.permission.SCHEDULE_EXACT_ALARM',
      'android.permission.USE_EXACT_ALARM',
    ],
    // Libraries ask for these, too. People pick single photos and videos with the system's own picker.
    blockedPermissions: [
      'android.permission.READ_EXTERNAL_STORAGE',
      'android.permission.READ_MEDIA_AUDIO',
      'android.permission.READ_MEDIA_IMAGES',
      'android.permission.READ_MEDIA_VIDEO',
      'android.permission.READ_MEDIA_VISUAL_USER_SELECTED',
      'android.permission.SYSTEM_ALERT_WINDOW',
      'android.permission.BLUETOOTH',
    ],
    intentFilters: [
      {
        action: 'VIEW',
        autoVerify: true,
        category: ['BROWSABLE', 'DEFAULT'],
        data: { scheme: shareLink.protocol.slice(0, -1), host: shareLink.hostname, pathPrefix: shareLink.pathname },
      },
    ],
    // The push service's settings; builds that receive pushes name the file.
    ...(process.env.GOOGLE_SERVICES_FILE && { googleServicesFile: process.env.GOOGLE_SERVICES_FILE }),
  },
  web: { bundler: 'metro', output: 'single', favicon: `${images}/favicon.png` },
  plugins: [
    // What plugins do to the project happens in reverse order: this one sees what the others have added.
    './scripts/phonePrivacy.ts',
    '@config-plugins/react-native-webrtc',
    [
      'expo-notifications',
      {
        icon: `${images}/notification-icon.png`,
        color: '#e4566e',
        sounds: ['alarm', 'incoming_call', 'ringback'].map((name) => `./src/assets/sounds/${name}.wav`),
        defaultChannel: 'general',
      },
    ],
    ['expo-splash-screen', { image: `${images}/splash-icon.png`, imageWidth: 240, backgroundColor: night }],
    'expo-system-ui',
    ['expo-audio', { enableBackgroundPlayback: false }],
    ['expo-media-library', { granularPermissions: [] }],
    // Other apps can share text into this one, for the check of the numbers in it.
    ['expo-sharing', { android: { enabled: true, singleShareMimeTypes: ['text/plain'] } }],
    '@sentry/react-native/expo',
    './scripts/androidSources.ts',
    './scripts/callService.ts',
  ],
  experiments: { reactCompiler: true },
};

export default config;
