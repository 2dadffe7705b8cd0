import { existsSync } from 'node:fs';
import { expo, expoEnvironment, node } from './run.mjs';
import { installPackages } from './setup.mjs';

const sdk = process.env.ANDROID_HOME;
if (!sdk || !existsSync(sdk)) {
  console.error('Building for a phone needs the Android SDK. Install it and name its folder in ANDROID_HOME.');
  process.exit(1);
}
installPackages();
node([...expo, 'run:android'], expoEnvironment);
