import { node } from './run.mjs';
import { installPackages } from './setup.mjs';

installPackages();
// The phone's code knows no browser and no Node; the browser's form fits the same callers; tests and tools run on Node.
for (const project of ['tsconfig.json', 'tsconfig.browser.json', 'tsconfig.node.json']) {
  node(['node_modules/typescript/bin/tsc', '-p', project]);
}
// Which folder may import which.
node(['lint/imports.mjs']);
// Style and mistakes. `npm run check -- --write` mends what can be mended by itself.
node(['node_modules/@biomejs/biome/bin/biome', 'check', '--error-on-warnings', ...process.argv.slice(2), '.']);
