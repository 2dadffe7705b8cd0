import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path/posix';
import { root } from '../scripts/run.mjs';

// From top to bottom: a file imports from its own folder, from those in the same row, and from those below.
const features = ['safety', 'onboarding', 'caveo', 'messenger', 'boards', 'escorts', 'handbook', 'guide', 'account'];
const order = ['shell', features, 'gates', 'navigation', 'ui', 'api', 'i18n', 'platform', 'assets', 'base'];
const screens = ['settings', 'backup', 'inbox', 'conversation', 'calls/ui'];
const messengerOrder = ['host', 'root', ...screens, 'ui', 'navigation', 'chat', 'seams', 'calls', 'core'].map(
  (folder) => `messenger/${folder}`,
);

// These are open to others by their index.ts alone, and by the entries without screens.
const closed = [...features, 'gates', 'navigation'];
const entriesWithoutScreens = ['caveo/lookup', 'boards/shared'];

const nativeLibrary =
  /^(expo-.*|idb-keyval|@sentry\/.*|react-native-(keychain|mmkv|nitro-.*|quick-.*|vision-camera.*|webrtc|webview))$/;
const toolkit = /^(react|react-native|@react-navigation\/.*)$/;
const engine = /^messenger\/(core|chat|backup)\/(?!use\w+\.ts$).*\.ts$|\/rules\.ts$/;

const isWithin = (path, folder) => `${path}/`.startsWith(`${folder}/`);

function isAbove(path, file, rows) {
  const row = (place) => rows.findIndex((names) => [names].flat().some((name) => isWithin(place, name)));
  return row(path) < row(file);
}

/** Why a file may not import something, if it may not. */
function refusal(file, name) {
  if (!/^[#.]/.test(name)) {
    if (nativeLibrary.test(name) && !isWithin(file, 'platform')) return 'only src/platform uses native libraries';
    if (toolkit.test(name) && engine.test(file)) return 'engines and rules run without a screen';
    return undefined;
  }
  const path = name.startsWith('#') ? name.slice(2) : join(file, '..', name);
  const folder = path.split('/')[0];
  const isInside = name.startsWith('.') && isWithin(file, folder);
  if (isAbove(path, file, order) || (isInside && folder === 'messenger' && isAbove(path, file, messengerOrder))) {
    return 'it lies above, in the order of lint/imports.mjs';
  }
  if (closed.includes(folder) && !isInside && ![folder, ...entriesWithoutScreens].includes(path)) {
    return `src/${folder} is open by its index.ts alone`;
  }
  return undefined;
}

const isShipped = (file) => /\.tsx?$/.test(file) && !/(^|\/)testing\/|\.test\.tsx?$/.test(file);

for (const file of readdirSync(join(root, 'src'), { recursive: true }).filter(isShipped)) {
  const source = readFileSync(join(root, 'src', file), 'utf8');
  for (const { 1: name, index } of source.matchAll(/\b(?:from|import|require)\b[\s(]*['"]([^'"]+)['"]/g)) {
    const why = refusal(file, name);
    if (!why) continue;
    console.error(`src/${file}:${source.slice(0, index).split('\n').length} may not import ${name}: ${why}.`);
    process.exitCode = 1;
  }
}
