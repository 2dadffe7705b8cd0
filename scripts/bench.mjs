import { node } from './run.mjs';
import { installBrowser, installPackages } from './setup.mjs';

installPackages();
installBrowser();
node(['scripts/build.mjs']);
// Maps the phone's libraries to their replacements for Node.
node(['--import', 'tsx', 'bench/main.ts'], { TSX_TSCONFIG_PATH: 'bench/tsconfig.json' });
