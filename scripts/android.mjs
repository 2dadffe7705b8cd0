import { existsSync } from 'node:fs';
import { expo, expoEnvironment, node, prebuild } from './run.mjs';
import { installPackages } from './setup.mjs';

const sdk = process.env.ANDROID_HOME;
if (!sdk || !existsSync(sdk)) {
  console.error('Building for a phone needs JDK 17 and the Android SDK. Name the folder of the SDK in ANDROID_HOME.');
  process.exit(1);
}
if (!process.env.GOOGLE_SERVICES_FILE) {
  console.warn(`
This build receives no pushes: no alarm of a colleague, no call and no message reaches it while it is closed. Name the
push service's settings file (google-services.json) in GOOGLE_SERVICES_FILE.`);
}
console.warn(`
The project in android/ signs releases with a debug key that everybody has. Before a build goes to people, name a key of
your own under signingConfigs in android/app/build.gradle.
`);
installPackages();
node(prebuild, expoEnvironment);
node([...expo, 'run:android'], expoEnvironment);
