import { spawnSync } from 'node:child_process';
import { mkdtempSync, readdirSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { node, root } from './run.mjs';
import { installBrowser, installPackages } from './setup.mjs';

// npm test            everything, with the page built first
// npm test -- --built everything, with the page that is already in dist/
installPackages();
installBrowser();
unitTests();

if (!process.argv.includes('--built')) buildPage();
const testsIn = (folder) =>
  readdirSync(join(root, folder))
    .filter((name) => name.endsWith('.test.ts'))
    .map((name) => `${folder}/${name}`);

// A busy machine can spoil a test that waits for something: files in which one failed run once more, one at a time.

function newReport(name) {
  return join(mkdtempSync(join(tmpdir(), 'kestrava-tests-')), name);
}

function unitTests() {
  const jest = 'node_modules/jest/bin/jest.js';
  const report = newReport('report.json');
  const first = spawnSync(process.execPath, [jest, '--json', `--outputFile=${report}`], {
    cwd: root,
    stdio: ['inherit', 'ignore', 'inherit'],
  });
  if (first.status === 0) return;
  const { testResults } = JSON.parse(readFileSync(report, 'utf8'));
  const failed = testResults.filter(({ status }) => status === 'failed').map(({ name }) => name);
  console.log(`\nOnce more, one at a time: ${failed.join(', ')}\n`);
  node([jest, '--runInBand', '--runTestsByPath', ...failed]);
}

/** What the build says is read only where it has failed. */
function buildPage() {
  const { status, stdout, stderr } = spawnSync(process.execPath, ['scripts/build.mjs', 'web'], {
    cwd: root,
    encoding: 'utf8',
  });
  if (status === 0) return;
  console.error(stdout + stderr);
  process.exit(1);
}

function browserTests(files, atOnce) {
  const report = newReport('report.tap');
  const reporters = ['spec', 'stdout', 'tap', report].map(
    (value, index) => `--test-reporter${index % 2 ? '-destination' : ''}=${value}`,
  );
  const test = ['--import', 'tsx', '--test'];
  const first = spawnSync(process.execPath, [...test, `--test-concurrency=${atOnce}`, ...reporters, ...files], {
    cwd: root,
    stdio: 'inherit',
  });
  if (first.status === 0) return;
  // The report names the place of each failure.
  const failures = readFileSync(report, 'utf8');
  const failed = files.filter((file) => failures.includes(`${file}:`));
  console.log(`\nOnce more, one at a time: ${failed.join(', ')}\n`);
  node([...test, '--test-concurrency=1', ...(failed.length > 0 ? failed : files)]);
}

browserTests(testsIn('e2e'), 4);
// What measures time has the machine to itself.
browserTests(testsIn('e2e/speed'), 1);
