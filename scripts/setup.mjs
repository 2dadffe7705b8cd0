import { spawnSync } from 'node:child_process';
import { existsSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { root, run } from './run.mjs';

/** Installs the packages of the lock file where they are missing or older than it. */
export function installPackages() {
  const installed = join(root, 'node_modules/.package-lock.json');
  const isCurrent =
    existsSync(installed) && statSync(installed).mtimeMs >= statSync(join(root, 'package-lock.json')).mtimeMs;
  if (!isCurrent) run('npm', ['ci', '--no-audit', '--no-fund']);
}

const answers = (command, args) => spawnSync(command, args, { encoding: 'utf8' }).stdout ?? '';
const hasFont = (query) => answers('fc-list', [query]).trim() !== '';

/** The browser tests need a Chromium, Android's font (texts are measured), and fonts that show Thai and emoji. */
export function installBrowser() {
  const missing = [
    !process.env.CHROMIUM && !answers('which', ['chromium', 'chromium-browser', 'google-chrome']) && 'chromium',
    !hasFont('Roboto') && 'fonts-roboto',
    !hasFont(':lang=th') && 'fonts-noto-core',
    !hasFont('Noto Color Emoji') && 'fonts-noto-color-emoji',
  ].filter(Boolean);
  if (missing.length === 0) return;

  const mayInstall = process.getuid?.() === 0 && existsSync('/usr/bin/apt-get');
  if (!mayInstall) {
    console.error(
      `The browser tests need: ${missing.join(', ')}. On Debian: sudo apt-get install ${missing.join(' ')}`,
    );
    process.exit(1);
  }
  const quiet = { DEBIAN_FRONTEND: 'noninteractive' };
  run('apt-get', ['update', '-q'], quiet);
  run('apt-get', ['install', '-q', '-y', '--no-install-recommends', 'fontconfig', ...missing], quiet);
}
