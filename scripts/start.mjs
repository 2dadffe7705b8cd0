import { randomBytes } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expo, expoEnvironment, freePort, root, start } from './run.mjs';
import { installPackages } from './setup.mjs';

installPackages();
const standInPort = await freePort(8787);
const pagePort = await freePort(8081);

process.env.EXPO_PUBLIC_LOOKUP_APP_KEY ??= ownLookupKey();

const servers = [
  start(['--import', 'tsx', 'standin/main.ts'], { PORT: String(standInPort) }),
  start([...expo, 'start', '--web', '--localhost', '--port', String(pagePort)], {
    ...expoEnvironment,
    EXPO_PUBLIC_STAND_IN_URL: `http://localhost:${standInPort}`,
    BROWSER: 'none',
  }),
];
console.log(`\nKestrava: http://localhost:${pagePort}   (the first page takes a moment to build)\n`);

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
