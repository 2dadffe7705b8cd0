import { node } from './run.mjs';
import { installBrowser, installPackages } from './setup.mjs';

installPackages();
installBrowser();
node(['scripts/build.mjs']);
node(['--import', 'tsx', 'bench/main.ts']);
