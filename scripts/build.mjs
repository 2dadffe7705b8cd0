import { expo, expoEnvironment, node } from './run.mjs';
import { installPackages } from './setup.mjs';

// node scripts/build.mjs [android] [web]: the bundles of the phone (bytecode) and of the browser, in dist/.
const asked = process.argv.slice(2);
const platforms = asked.length > 0 ? asked : ['android', 'web'];

installPackages();
node([...expo, 'export', ...platforms.flatMap((name) => ['-p', name]), '--output-dir', 'dist'], {
  ...expoEnvironment,
  CI: '1',
});
