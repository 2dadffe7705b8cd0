const { readdirSync } = require('node:fs');
const { join } = require('node:path');
const { getSentryExpoConfig } = require('@sentry/react-native/metro');
const { getDefaultConfig } = require('expo/metro-config');

// What names a bundle in error reports reads its own stack first, and for that a browser parses the whole bundle once
// more. The browser's form sends no reports.
const onPhones = (plugin) => (bundle) =>
  bundle.graph.transformOptions.platform === 'web' ? bundle.premodules : plugin(bundle);

const config = getSentryExpoConfig(__dirname, {
  includeWebReplay: false,
  getDefaultConfig: (root, { unstable_beforeAssetSerializationPlugins: plugins, ...options }) =>
    getDefaultConfig(root, { ...options, unstable_beforeAssetSerializationPlugins: plugins.map(onPhones) }),
});

// Settings are written into compiled files, and the cache does not look at their values by itself.
const settings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify(settings.sort());

// A module runs when it is first used, not when the app starts. What has to run at the start is imported for its effect
// alone: `import './history'`.
config.transformer.getTransformOptions = async () => ({
  transform: { experimentalImportSupport: false, inlineRequires: { blockList: ciphers } },
});

// Their innermost loops call functions of other modules, which would be looked up each time: that takes half of the time.
const nobleFolder = join(__dirname, 'node_modules/@noble');
const ciphers = Object.fromEntries(
  readdirSync(nobleFolder, { recursive: true }).map((name) => [join(nobleFolder, name), true]),
);

module.exports = config;
