import { expo, expoEnvironment, node } from './run.mjs';
import { installBrowser, installPackages } from './setup.mjs';

// npm run looks -- …: pictures of every state of every page; looks/main.ts lists the options.
const options = process.argv.slice(2);

installPackages();
installBrowser();
if (!options.includes('--built')) {
  node([...expo, 'export', '-p', 'web', '--output-dir', 'dist'], { ...expoEnvironment, CI: '1' });
}
node(['--import', 'tsx', 'looks/main.ts', ...options]);
