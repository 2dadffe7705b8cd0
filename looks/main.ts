import { cpSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { availableParallelism } from 'node:os';
import { dirname, join } from 'node:path';
import { parseArgs } from 'node:util';
import type { Page } from 'playwright-core';
import { type Phone, type Stage, setStage } from '../e2e/harness.ts';
import { servePage } from '../e2e/pageServer.ts';
import { makeSheets } from './sheets.ts';
import { STATES } from './states.ts';
import { type State, startTour, type Tour } from './tour.ts';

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

interface Look {
  mode: 'dark' | 'light';
  language: string;
  /** In percent. */
  letters: number;
}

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

const nameOf = ({ mode, language, letters }: Look) =>
  [mode === 'dark' ? 'night' : 'day', language !== 'en' && language, letters !== 100 && `letters${letters}`]
    .filter(Boolean)
    .join('-');

/** The welcome pages of the sub-apps, with their rules, would come before all others. */
const RULES_ACCEPTED = {
  'kestrava values': Object.fromEntries(
    ['caveo', 'ovelo', 'escorts', 'arrangements', 'creator'].map((name) => [
      `kestrava_welcome_${name}`,
      JSON.stringify({ version: 99, code: 99999 }),
    ]),
  ),
};

const FOLDER = 'shots';
const PAGE = process.env.PAGE_FOLDER || 'dist';
const sizes = values.sizes.split(',').map((size) => size.split('x').map(Number) as [number, number]);

/** The page as a phone with larger letters draws it: the browser's form of the toolkit knows only one size. */
function enlargeLetters(percent: number): string {
  const factor = percent / 100;
  const folder = join(FOLDER, `page-${percent}`);
  cpSync(PAGE, folder, { recursive: true });
  for (const name of readdirSync(folder, { recursive: true, encoding: 'utf8' })) {
    const path = join(folder, name);
    if (name.endsWith('.js')) {
      writeFileSync(path, readFileSync(path, 'utf8').replaceAll(/fontScale:1\b/g, `fontScale:${factor}`));
    }
    if (name !== 'index.html') continue;
    // Icons keep their size.
    const script = `<script>
      const { insertRule } = CSSStyleSheet.prototype;
      CSSStyleSheet.prototype.insertRule = function (rule, place) {
        const larger = rule
          .replace(/(font-size|line-height):([\\d.]+)px/g, (_, name, size) => name + ':' + size * ${factor} + 'px')
          .replace(/font-family:\\s*"?ionicons"?/i, (family) => family + ';zoom:${1 / factor}');
        return insertRule.call(this, larger, place);
      };
    </script>`;
    writeFileSync(path, readFileSync(path, 'utf8').replace('<head>', `<head>${script}`));
  }
  return folder;
}

/** Waits until nothing on the page has changed for a moment; what keeps moving is given three seconds. */
const settle = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        const finish = () => {
          observer.disconnect();
          resolve();
        };
        let quiet = setTimeout(finish, 350);
        const observer = new MutationObserver(() => {
          clearTimeout(quiet);
          quiet = setTimeout(finish, 350);
        });
        observer.observe(document, { subtree: true, childList: true, attributes: true, characterData: true });
        setTimeout(finish, 3000);
      }),
  );

async function takePictures(stage: Stage, name: string, state: State, appearance: Look, url?: string) {
  await stage.control('reset');
  const { as = 'marisol', steps } = state;
  const [[width, height] = [390, 844]] = sizes;
  const options = {
    width,
    height,
    locale: appearance.language,
    mode: appearance.mode,
    url,
    skipsSplash: true,
    holds: RULES_ACCEPTED,
    ...state.phone,
  };
  const phones: Phone[] = [];

  const begin = async (opened: Promise<Phone>) => {
    const phone = await opened;
    phones.push(phone);
    const { page } = phone;
    page.setDefaultTimeout(8000);
    // The splash has nothing to press.
    await page.locator('button, input, [role=button], [role=radio]').first().waitFor();

    const look = async (part?: string) => {
      for (const [width, height] of sizes) {
        if (sizes.length > 1) await page.setViewportSize({ width, height });
        await settle(page);
        const file = `${name}${part ? `-${part}` : ''}.${nameOf(appearance)}-${width}x${height}.png`;
        mkdirSync(dirname(join(FOLDER, file)), { recursive: true });
        await page.screenshot({ path: join(FOLDER, file) });
      }
      if (sizes.length > 1) await page.setViewportSize({ width, height });
    };
    const meet: Tour['meet'] = (username) => begin(stage.openPhoneOf(username, options));
    return startTour(page, { stage, look, meet });
  };

  try {
    const tour = await begin(as ? stage.openPhoneOf(as, options) : stage.openPhone(options));
    try {
      await steps?.(tour);
    } finally {
      // Where a step has failed, the picture shows why.
      await tour.look('');
    }
  } finally {
    await Promise.all(phones.map(({ context }) => context.close()));
  }
}

const looks = chooseLooks();
const wanted = Object.entries(STATES).filter(
  ([name]) => positionals.length === 0 || positionals.some((part) => name.includes(part)),
);
const work = looks.flatMap((look) => wanted.map(([name, state]) => ({ name, state, look })));
if (positionals.length === 0) rmSync(FOLDER, { recursive: true, force: true });
mkdirSync(FOLDER, { recursive: true });

const servers = new Map<number, Awaited<ReturnType<typeof servePage>>>();
for (const { letters } of looks) {
  if (letters !== 100 && !servers.has(letters)) servers.set(letters, await servePage(enlargeLetters(letters)));
}

const failures: string[] = [];
const total = work.length;
const start = Date.now();
await Promise.all(
  Array.from({ length: Math.min(Number(values['at-once']), total) }, async () => {
    const stage = await setStage();
    for (let next = work.shift(); next; next = work.shift()) {
      const { name, state, look } = next;
      await takePictures(stage, name, state, look, servers.get(look.letters)?.url).catch((error: Error) => {
        failures.push(`${name} (${nameOf(look)}): ${error.message.split('\n').slice(0, 4).join(' ')}`);
      });
    }
    await stage.close();
  }),
);
for (const server of servers.values()) server.close();
for (const percent of servers.keys()) rmSync(join(FOLDER, `page-${percent}`), { recursive: true });

const sheets = await makeSheets(FOLDER, Object.keys(STATES), start);
console.warn(
  `${total} states in ${Math.round((Date.now() - start) / 1000)} s: shots/, ${sheets} sheets in shots/sheets/`,
);
if (failures.length > 0) {
  console.error(`\nNot reached:\n${failures.join('\n')}`);
  process.exitCode = 1;
}
