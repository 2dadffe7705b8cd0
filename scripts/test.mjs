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
const browserTests = readdirSync(join(root, 'e2e')).filter((name) => name.endsWith('.test.ts'));
node(['--import', 'tsx', '--test', '--test-concurrency=4', ...browserTests.map((name) => `e2e/${name}`)]);
