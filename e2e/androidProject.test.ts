/*
 * Generates the Android project in a temporary folder and checks what ends up in it: permissions,
 * services, backup rules, sounds and added source lines. The before hook does the slow work,
 * building twice and then reading the manifests of the app and its libraries into own and
 * libraries. The tests only read these and the generated files, so their order does not matter.
 * Where a library could add something by itself, merged works out the combined list from the
 * manifests, without a Gradle build.
 */
import assert from 'node:assert/strict';
import { spawnSync } from 'node:child_process';
import {
  copyFileSync,
  existsSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { after, before, test } from 'node:test';
import { fileURLToPath } from 'node:url';
import type { AndroidConfig } from 'expo/config-plugins';
import { expoEnvironment, prebuild } from '../scripts/run.mjs';
import { headersFor } from '../src/platform/fetch.ts';

/**
 * An ES module has no require of its own; it is needed here to load a package and to find the path
 * of a script.
 */
const require = createRequire(import.meta.url);
const { XML }: typeof import('expo/config-plugins') = require('expo/config-plugins');

const autolinking = require.resolve('expo-modules-autolinking/bin/expo-modules-autolinking.js');
const root = fileURLToPath(new URL('..', import.meta.url));
const project = mkdtempSync(join(tmpdir(), 'kestrava-android-'));
const main = join(project, 'android/app/src/main');
const gradle = join(project, 'android/app/build.gradle');

type Manifest = AndroidConfig.Manifest.AndroidManifest['manifest'];
/**
 * An element as the XML parser gives it, with its attributes under $.
 */
interface Declared {
  $: Record<string, string | undefined>;
}

/**
 * Both are set in the before hook and must not be read while the tests are being declared.
 */
let own: Manifest;
let libraries: Manifest[];

const readManifest = async (path: string) => ((await XML.readXMLAsync({ path })) as { manifest: Manifest }).manifest;

/** Names that begin with a dot continue the library's own package. */
async function readLibrary(folder: string): Promise<Manifest> {
  const manifest = await readManifest(join(folder, 'src/main/AndroidManifest.xml'));
  // Finds the namespace written with or without an equals sign. With the namespace a.b, a service
  // called .Job becomes a.b.Job, the form in which the expected lists name it.
  const namespace = /namespace\s*=?\s*["']([\w.]+)/.exec(readFileSync(join(folder, 'build.gradle'), 'utf8'))?.[1];
  for (const { $ } of manifest.application?.[0]?.service ?? []) {
    if ($['android:name'].startsWith('.')) $['android:name'] = namespace + $['android:name'];
  }
  return manifest;
}

const nameOf = ({ $ }: Declared) => $['android:name'] ?? '';

/** What the build merges into the app: everything that is declared anywhere and not removed by the app's own manifest. */
function merged(declared: (manifest: Manifest) => Declared[] | undefined): string[] {
  // The app's own entries include those that are there just to remove something. If the app has A
  // and a removal of B, and a library declares B and C, the result is A and C.
  const ofApp = declared(own) ?? [];
  const removed = ofApp.filter(({ $ }) => $['tools:node'] === 'remove').map(nameOf);
  const names = [...ofApp, ...libraries.flatMap((library) => declared(library) ?? [])].map(nameOf);
  // Several libraries may declare the same name, so doubles go. The result is sorted, and the
  // expected lists have to be in that order too.
  return [...new Set(names)].filter((name) => !removed.includes(name)).sort();
}

function build() {
  const env = { ...process.env, ...expoEnvironment };
  // Waits until the process has ended, so two builds never overlap. What it wrote to stderr
  // becomes the message of the failure.
  const { status, stderr } = spawnSync(process.execPath, prebuild, { cwd: project, encoding: 'utf8', env });
  assert.equal(status, 0, stderr);
}

/** A source of the app in the generated project. */
const sourceLines = (name: string) =>
  readFileSync(join(main, 'java/app/kestrava', name), 'utf8')
    .split('\n')
    .map((line) => line.trim());

before(async () => {
  // The project is generated beside the repository, which keeps a developer's own `android` folder.
  for (const name of readdirSync(root)) {
    // The build may write to package.json, and through a link that would change the repository's
    // own file. The other entries are only linked, which saves copying node_modules.
    if (name === 'package.json') copyFileSync(join(root, name), join(project, name));
    else if (!['android', 'dist', '.git', '.expo'].includes(name)) symlinkSync(join(root, name), join(project, name));
  }
  build();
  // Every later build finds the project as the developer has left it.
  writeFileSync(gradle, readFileSync(gradle, 'utf8').replace('androiddebugkey', 'ownkey'));
  // Runs over the changed project. The test of a later build needs this second pass, for only here
  // could a step overwrite the key or add its lines again.
  build();

  own = await readManifest(join(main, 'AndroidManifest.xml'));
  const packages = join(root, 'node_modules');
  const names = readdirSync(packages).flatMap((name) =>
    name.startsWith('@') ? readdirSync(join(packages, name)).map((part) => join(name, part)) : [name],
  );
  const folders = names.map((name) => join(packages, name, 'android'));
  // Packages without Android sources have nothing to merge and are left out.
  const isNative = (folder: string) => existsSync(join(folder, 'src/main/AndroidManifest.xml'));
  libraries = await Promise.all(folders.filter(isNative).map(readLibrary));
});

// The links are removed, not followed, so the repository's files stay.
after(() => rmSync(project, { recursive: true }));

test('the app asks for the permissions that it uses, and no library adds one', () => {
  const permissions = merged((manifest) => manifest['uses-permission'] as Declared[]);
  assert.deepEqual(
    permissions.map((name) => name.replace('android.permission.', '')),
    [
      'ACCESS_NETWORK_STATE',
      'CAMERA',
      'DETECT_SCREEN_CAPTURE',
      'FOREGROUND_SERVICE',
      'FOREGROUND_SERVICE_MICROPHONE',
      'INTERNET',
      'MODIFY_AUDIO_SETTINGS',
      'POST_NOTIFICATIONS',
      'RECEIVE_BOOT_COMPLETED',
      'RECORD_AUDIO',
      'SCHEDULE_EXACT_ALARM',
      'USE_BIOMETRIC',
      'USE_EXACT_ALARM',
      'USE_FINGERPRINT',
      'VIBRATE',
      'WAKE_LOCK',
      'WRITE_EXTERNAL_STORAGE',
    ],
  );
  const writing = own['uses-permission']?.find((permission) => nameOf(permission).endsWith('WRITE_EXTERNAL_STORAGE'));
  // The permission is asked for up to API level 28 only; later systems do not grant it to the app.
  // The cast is there because the type does not know this attribute.
  assert.equal(writing?.$['android:maxSdkVersion' as never], '28');
});

test('a later build keeps the signing key, and adds nothing twice', () => {
  assert.match(readFileSync(gradle, 'utf8'), /ownkey/);
  const services = (own.application?.[0]?.service ?? []).map(nameOf);
  assert.equal(new Set(services).size, services.length);
  for (const source of ['MainActivity.kt', 'MainApplication.kt']) {
    // Matches the beginnings of the lines that the build adds to the two sources. Each must have
    // two of them; a step that ran again without looking would leave more.
    const added = sourceLines(source).filter((line) => /^(if \(saved|setIntent|SendOnce|add\()/.test(line));
    assert.equal(added.length, 2, source);
  }
});

test('an ended app forgets what had opened it before, and no other app can stand in its place', () => {
  const start = sourceLines('MainActivity.kt');
  const forgets = start.findIndex((line) => /^if \(savedInstanceState != null .*\) intent = .*Intent\(\)$/.test(line));
  // A line that is missing has the index -1, which fails here too. The intent must be replaced
  // before super.onCreate, where the start of the app can already read it.
  assert(forgets > 0 && forgets < start.indexOf('super.onCreate(null)'));
  const activity = own.application?.[0]?.activity?.find((declared) => nameOf(declared) === '.MainActivity');
  assert.equal(activity?.$['android:taskAffinity'], '');
});

test('nothing of the app goes into a backup or to a new phone', () => {
  const application = own.application?.[0]?.$;
  assert.equal(application?.['android:allowBackup'], 'false');
  // From Android 12 on, allowBackup alone does not keep data from being moved to a new phone on
  // every device, so these rules are needed as well.
  assert.equal(application?.['android:dataExtractionRules' as never], '@xml/data_extraction_rules');
  const rules = readFileSync(join(main, 'res/xml/data_extraction_rules.xml'), 'utf8');
  for (const part of ['cloud-backup', 'device-transfer']) {
    // Each part is cut out and searched by itself, so that an exclusion in one cannot hide its
    // absence in the other.
    const inside = rules.slice(rules.indexOf(`<${part}>`), rules.indexOf(`</${part}>`));
    for (const domain of ['root', 'file', 'database', 'sharedpref', 'external', 'device_root', 'device_file']) {
      assert.match(inside, new RegExp(`<exclude domain="${domain}" />`));
    }
  }
});

test('only calls, pushes and their tasks run as services; other apps can share nothing but a text', () => {
  assert.deepEqual(
    merged((manifest) => manifest.application?.[0]?.service as Declared[]),
    [
      'app.kestrava.calls.CallService',
      // Names the system's photo picker to older phones; it never runs.
      'com.google.android.gms.metadata.ModuleDependencies',
      'expo.modules.notifications.service.ExpoFirebaseMessagingService',
      'expo.modules.taskManager.TaskJobService',
    ],
  );
  const filters = own.application?.[0]?.activity?.flatMap((activity) => activity['intent-filter'] ?? []) ?? [];
  // Looking for SEND also finds SEND_MULTIPLE. A second filter, for pictures say, would add an
  // entry to the list and fail the comparison.
  const shared = filters.filter(({ action }) => action?.some(({ $ }) => $['android:name'].includes('SEND')));
  assert.deepEqual(
    shared.map(({ data }) => data?.map(({ $ }) => $['android:mimeType'])),
    [['text/plain']],
  );
});

test('the service that keeps the microphone on during a call is declared and built in', () => {
  const services = own.application?.[0]?.service ?? [];
  const types = services.map(({ $ }) => [$['android:name'], $['android:foregroundServiceType' as never]]);
  assert.equal(new Map(types as [string, string][]).get('app.kestrava.calls.CallService'), 'microphone');
  // The manifest only declares the service. Its code gets into the app through autolinking, which
  // is asked here for the modules it finds.
  const linked = spawnSync(process.execPath, [autolinking, 'resolve', '-p', 'android', '--json'], {
    cwd: project,
    encoding: 'utf8',
  });
  assert.match(linked.stdout, /app\.kestrava\.calls\.CallServiceModule/);
});

test('the sounds of alarms and calls lie where their channels look, and pushes without a channel have one', () => {
  const channels = readFileSync(join(root, 'src/platform/native/libraries/channels.ts'), 'utf8');
  const sounds = [...channels.matchAll(/sound: '(.+?)'/g)].map(([, sound = '']) => sound);
  // Makes sure that the pattern still fits the source; with no match, the loop below would check
  // almost nothing.
  assert.equal(sounds.length, 2);
  // The last one is heard by somebody who calls.
  for (const sound of [...sounds, 'ringback.wav']) assert(existsSync(join(main, 'res/raw', sound)), sound);
  const settings = own.application?.[0]?.['meta-data'] as Declared[];
  const fallback = settings.find((setting) => nameOf(setting).endsWith('default_notification_channel_id'));
  // The fallback has to be a channel that the app creates. Without the setting, the search is for
  // the id 'undefined' and fails.
  assert(channels.includes(`id: '${fallback?.$['android:value']}'`));
});

test('the HTTP client takes off the headers that tell it how to send a call, from the first one on', () => {
  const start = sourceLines('MainApplication.kt');
  // The installation must stand on the line right before React Native is loaded, so that the first
  // call goes through it. If both lines were missing, -1 would be compared with 0, which fails as
  // well.
  assert.equal(start.indexOf('loadReactNative(this)'), start.indexOf('SendOnce.install(this)') + 1);
  const client = sourceLines('SendOnce.java').join('\n');
  // The names come from the function that sets the headers, so one that is renamed there and not
  // in the Java source fails here. The first header is left out of the check.
  const [, ...headers] = Object.keys(headersFor({ method: 'POST', limitMs: 1 }));
  assert.equal(headers.length, 2);
  for (const header of headers) {
    // Finds the constant that holds the header's name, then asks that this same constant is passed
    // to removeHeader.
    const constant = new RegExp(`String (\\w+) = "${header}"`).exec(client)?.[1];
    assert(client.includes(`.removeHeader(${constant})`), header);
  }
  // Neither five waiting calls, nor a silent address, nor a connection that has died unnoticed may hold up an alarm.
  assert.match(client, /setMaxRequestsPerHost\(/);
  assert.match(client, /\.connectTimeout\(CONNECT_SECONDS/);
  assert.match(client, /\.pingInterval\(PING_SECONDS/);
});

test('web pages are refused camera and microphone', () => {
  const start = sourceLines('MainApplication.kt');
  // The last package that has a view of this name gives it.
  assert(start.indexOf('add(WebPages())') > start.indexOf('PackageList(this).packages.apply {'));
  // The lines are trimmed before they are joined, so the pattern needs no indentation. It wants
  // the refusal as the first statement of the method, with no condition before it.
  assert.match(sourceLines('WebPages.java').join('\n'), /onPermissionRequest\(.*\) \{\nrequest\.deny\(\);/);
});
