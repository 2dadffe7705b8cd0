import { spawn, spawnSync } from 'node:child_process';
import { createServer } from 'node:net';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

export const root = fileURLToPath(new URL('..', import.meta.url));

/** What every call of the Expo tools needs: no look-ups outside this machine, no telemetry. */
export const expoEnvironment = {
  EXPO_OFFLINE: '1',
  EXPO_NO_TELEMETRY: '1',
  EXPO_NO_DEPENDENCY_VALIDATION: '1',
  SENTRY_DISABLE_AUTO_UPLOAD: 'true',
};

export const expo = [join(root, 'node_modules/expo/bin/cli')];

/** Brings the Android project in line with the settings, and keeps what a developer has changed in it. */
export const prebuild = [...expo, 'prebuild', '-p', 'android', '--no-install', '--no-clean'];

/** Runs a command to its end; a failure ends this process with the same status. */
export function run(command, args, env = {}, cwd = root) {
  const { status, error } = spawnSync(command, args, { cwd, stdio: 'inherit', env: { ...process.env, ...env } });
  if (error) throw error;
  if (status !== 0) process.exit(status ?? 1);
}

export const node = (args, env, cwd) => run(process.execPath, args, env, cwd);

export function start(args, env = {}, stdio = 'inherit') {
  return spawn(process.execPath, args, { cwd: root, stdio, env: { ...process.env, ...env } });
}

/** The wanted port where it is free, else any free one. */
export function freePort(wanted) {
  return new Promise((resolve) => {
    const server = createServer();
    server.once('error', () => resolve(freePort(0)));
    server.listen(wanted, '127.0.0.1', () => {
      const { port } = server.address();
      server.close(() => resolve(port));
    });
  });
}
