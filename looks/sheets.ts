import { mkdirSync, readdirSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { chromium } from 'playwright-core';
import { findChromium } from '../e2e/chromium.ts';

const PER_SHEET = 10;

/**
 * Puts the pictures of each family of pages together, ten on a sheet, each look by itself, in the order of the states.
 * Only those with pictures taken since then are made anew. Returns how many sheets that were.
 */
export async function makeSheets(folder: string, states: string[], since: number): Promise<number> {
  const placeOf = (file: string) => {
    const state = states.findLastIndex((name) => file.startsWith(name));
    return state * 1e14 + statSync(join(folder, file)).mtimeMs;
  };
  const sheets = join(folder, 'sheets');
  mkdirSync(sheets, { recursive: true });
  const groups = new Map<string, string[]>();
  const pictures = readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((file) => file.endsWith('.png'));
  for (const file of pictures.sort((one, other) => placeOf(one) - placeOf(other))) {
    const [, family, look] = /^([^/]+)\/.*?\.(.+)\.png$/.exec(file) ?? [];
    if (!family || !look) continue;
    const group = `${family}.${look}`;
    groups.set(group, [...(groups.get(group) ?? []), file]);
  }
  const isNew = (file: string) => statSync(join(folder, file)).mtimeMs >= since;
  const changed = [...groups].filter(([, files]) => files.some(isNew));
  const pages = changed.flatMap(([group, files]) =>
    Array.from({ length: Math.ceil(files.length / PER_SHEET) }, (_, index) => ({
      name: `${group}-${index + 1}`,
      files: files.slice(index * PER_SHEET, (index + 1) * PER_SHEET),
    })),
  );

  const browser = await chromium.launch({ executablePath: findChromium() });
  const waiting = [...pages];
  await Promise.all(
    [1, 2, 3].map(async (worker) => {
      const page = await browser.newPage({ viewport: { width: 1560, height: 600 } });
      const draft = join(sheets, `draft-${worker}.html`);
      for (let next = waiting.shift(); next; next = waiting.shift()) {
        writeFileSync(draft, sheetOf(next.name, next.files));
        await page.goto(pathToFileURL(resolve(draft)).href);
        await page.screenshot({ path: join(sheets, `${next.name}.png`), fullPage: true });
      }
      rmSync(draft, { force: true });
    }),
  );
  await browser.close();
  return pages.length;
}

const sheetOf = (title: string, files: string[]) => `<!doctype html>
  <meta charset="utf-8">
  <style>
    body { margin: 16px; font: 14px sans-serif; background: #8b8b93; }
    main { display: grid; grid-template-columns: repeat(5, 1fr); gap: 12px; }
    figure { margin: 0; }
    img { width: 100%; display: block; }
    figcaption { padding: 4px 0; }
  </style>
  <title>${title}</title>
  <main>
    ${files.map((file) => `<figure><figcaption>${file.replace(/\..*/, '')}</figcaption><img src="../${file}"></figure>`).join('\n')}
  </main>`;
