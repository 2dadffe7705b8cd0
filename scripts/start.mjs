import { randomBytes } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { expo, expoEnvironment, freePort, root, start } from './run.mjs';
import { installPackages } from './setup.mjs';

installPackages();
const standInPort = await freePort(8787);
const pagePort = await freePort(8081);
const demoPort = await freePort(8080);

process.env.EXPO_PUBLIC_LOOKUP_APP_KEY ??= ownLookupKey();

console.log('\nBuilding the app …\n');
const page = start(
  [...expo, 'start', '--web', '--localhost', '--port', String(pagePort)],
  { ...expoEnvironment, EXPO_PUBLIC_STAND_IN_URL: `http://localhost:${standInPort}`, BROWSER: 'none' },
  ['inherit', 'pipe', 'inherit'],
);
// The address that people are to open is the other one.
createInterface(page.stdout).on('line', (line) => {
  if (!/^(Waiting on|Logs for your project)/.test(line)) console.log(line);
});
const servers = [
  page,
  start(['--import', 'tsx', 'demo/main.ts'], {
    PORT: String(demoPort),
    PAGE_URL: `http://localhost:${pagePort}`,
    STAND_IN_PORT: String(standInPort),
  }),
];

function stop() {
  for (const server of servers) server.kill();
}
for (const server of servers) {
  server.once('exit', (status) => {
    stop();
    process.exitCode ||= status ?? 0;
  });
}
process.once('SIGINT', stop);
process.once('SIGTERM', stop);

/** What the stand-in's lookup gateway asks for. It is made once: a new one would have the whole app compiled anew. */
function ownLookupKey() {
  const file = join(root, '.expo/lookup-app-key');
  if (!existsSync(file)) {
    mkdirSync(join(root, '.expo'), { recursive: true });
    writeFileSync(file, randomBytes(32).toString('hex'));
  }
  return readFileSync(file, 'utf8');
}
