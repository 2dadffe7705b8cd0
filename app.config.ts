import type { ExpoConfig } from 'expo/config';
import { shareLinkBase } from './src/shareLinkBase.ts';
import { APP_VERSION, APP_VERSION_CODE } from './src/version.ts';

const images = './src/assets/images';
const night = '#17141c';
const shareLink = new URL(shareLinkBase);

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
    permissions: ['android.permission.CAMERA', 'android.permission.RECORD_AUDIO'],
    blockedPermissions: ['android.permission.SYSTEM_ALERT_WINDOW'],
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
    '@config-plugins/react-native-webrtc',
    ['expo-notifications', { icon: `${images}/notification-icon.png`, color: '#e4566e' }],
    ['expo-splash-screen', { image: `${images}/splash-icon.png`, imageWidth: 240, backgroundColor: night }],
    'expo-system-ui',
    '@sentry/react-native/expo',
    './scripts/rootComponent.ts',
  ],
  experiments: { reactCompiler: true },
};

export default config;
