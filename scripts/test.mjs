import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { expo, expoEnvironment, node, root } from './run.mjs';
import { installBrowser, installPackages } from './setup.mjs';

// npm test            everything, with the page built first
// npm test -- --built everything, with the page that is already in dist/
installPackages();
installBrowser();
node(['node_modules/jest/bin/jest.js']);

if (!process.argv.includes('--built')) {
  node([...expo, 'export', '-p', 'web', '--output-dir', 'dist'], { ...expoEnvironment, CI: '1' });
}
const testsIn = (folder) =>
  readdirSync(join(root, folder))
    .filter((name) => name.endsWith('.test.ts'))
    .map((name) => `${folder}/${name}`);
const browserTests = (files, atOnce) => node(['--import', 'tsx', '--test', `--test-concurrency=${atOnce}`, ...files]);
browserTests(testsIn('e2e'), 4);
// What measures time has the machine to itself.
browserTests(testsIn('e2e/speed'), 1);
