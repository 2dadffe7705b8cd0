import { mkdirSync, rmSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { setStage } from '../e2e/harness.ts';
import { servePage } from '../e2e/pageServer.ts';
import { enlargeLetters } from './letters.ts';
import { FOLDER, type Look, nameOf, takePictures } from './pictures.ts';
import { makeSheets } from './sheets.ts';
import { STATES } from './states.ts';

// Takes pictures of the app's pages in all their states, into shots/:
//   npm run looks                                  everything
//   npm run looks -- caveo safety/alarm            the states whose names hold one of these
//   npm run looks -- launcher --modes day --languages th,pt --letters 100,130 --sizes 320x568
//   npm run looks -- --built                       with the page that is already in dist/

const { values, positionals } = parseArgs({
  allowPositionals: true,
  options: {
    modes: { type: 'string' },
    languages: { type: 'string' },
    letters: { type: 'string' },
    sizes: { type: 'string', default: '390x844,360x640' },
    'at-once': { type: 'string', default: String(Math.max(2, Math.floor(availableParallelism() / 2))) },
    built: { type: 'boolean' },
  },
});

const night: Look = { mode: 'dark', language: 'en', letters: 100 };

function chooseLooks(): Look[] {
  const { modes, languages, letters } = values;
  if (!modes && !languages && !letters) {
    return [night, { ...night, mode: 'light' }, { ...night, language: 'th' }, { ...night, letters: 130 }];
  }
  const chosen = (list = '', usual = '') => (list || usual).split(',');
  return chosen(modes, 'night').flatMap((mode) =>
    chosen(languages, 'en').flatMap((language) =>
      chosen(letters, '100').map((size) => ({
        mode: mode === 'day' ? ('light' as const) : ('dark' as const),
        language,
        letters: Number(size),
      })),
    ),
  );
}

const PAGE = process.env.PAGE_FOLDER || 'dist';
const sizes = values.sizes.split(',').map((size) => size.split('x').map(Number) as [number, number]);

const looks = chooseLooks();
const wanted = Object.entries(STATES).filter(
  ([name]) => positionals.length === 0 || positionals.some((part) => name.includes(part)),
);
const work = looks.flatMap((appearance) => wanted.map(([name, state]) => ({ name, state, appearance })));
if (positionals.length === 0) rmSync(FOLDER, { recursive: true, force: true });
mkdirSync(FOLDER, { recursive: true });

/** The app's page with letters of other sizes. */
const servers = new Map<number, Awaited<ReturnType<typeof servePage>>>();
const folderOf = (letters: number) => join(FOLDER, `page-${letters}`);
for (const { letters } of looks) {
  if (letters === 100 || servers.has(letters)) continue;
  enlargeLetters(PAGE, folderOf(letters), letters);
  servers.set(letters, await servePage(folderOf(letters)));
}

const failures: string[] = [];
const total = work.length;
const start = Date.now();
await Promise.all(
  Array.from({ length: Math.min(Number(values['at-once']), total) }, async () => {
    const stage = await setStage();
    for (let next = work.shift(); next; next = work.shift()) {
      const { name, appearance } = next;
      const url = servers.get(appearance.letters)?.url;
      await takePictures({ stage, sizes, url, ...next }).catch((error: Error) => {
        failures.push(`${name} (${nameOf(appearance)}): ${error.message.split('\n').slice(0, 4).join(' ')}`);
      });
    }
    await stage.close();
  }),
);
for (const server of servers.values()) server.close();
for (const percent of servers.keys()) rmSync(folderOf(percent), { recursive: true });

const sheets = await makeSheets(FOLDER, Object.keys(STATES), start);
console.warn(
  `${total} states in ${Math.round((Date.now() - start) / 1000)} s: shots/, ${sheets} sheets in shots/sheets/`,
);
if (failures.length > 0) {
  console.error(`\nNot reached:\n${failures.join('\n')}`);
  process.exitCode = 1;
}
