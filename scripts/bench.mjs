import { join } from 'node:path';
import { expo, expoEnvironment, node, root } from './run.mjs';
import { installBrowser, installPackages } from './setup.mjs';

installPackages();
installBrowser();
node(['scripts/build.mjs']);
// The yardstick of the start, built by the same tools.
node(
  [...expo, 'export', '-p', 'web', '--output-dir', join(root, 'dist/emptyPage')],
  { ...expoEnvironment, CI: '1' },
  join(root, 'bench/emptyPage'),
);
// Maps the phone's libraries to their replacements for Node.
node(['--import', 'tsx', 'bench/main.ts'], { TSX_TSCONFIG_PATH: 'bench/tsconfig.json' });
