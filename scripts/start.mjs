import { expo, expoEnvironment, freePort, start } from './run.mjs';
import { installPackages } from './setup.mjs';

installPackages();
const standInPort = await freePort(8787);
const pagePort = await freePort(8081);

// The stand-in's lookup gateway takes this key. It opens nothing else; a fixed one spares compiling anew each time.
process.env.EXPO_PUBLIC_LOOKUP_APP_KEY ??= '5a'.repeat(32);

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
