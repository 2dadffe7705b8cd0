import { node } from './run.mjs';
import { installBrowser, installPackages } from './setup.mjs';

installPackages();
installBrowser();
node(['scripts/build.mjs']);
// Its paths lead to what stands in for the phone's libraries.
node(['--import', 'tsx', 'bench/main.ts'], { TSX_TSCONFIG_PATH: 'bench/tsconfig.json' });
