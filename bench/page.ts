import { readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { type CDPSession, chromium, type Page } from 'playwright-core';
import { findChromium } from '../e2e/chromium.ts';
import { servePage } from '../e2e/pageServer.ts';
import { startStandIn } from '../standin/server.ts';
import { judge, type Measured, median } from './measure.ts';

const ROUNDS = 7;
const SPLASH_MS = 2000;
/** How many times as long as the empty page the app may take until it is ready, on a slow processor. */
const MOST_TIMES = 2.5;

type Times = Awaited<ReturnType<typeof startUp>>;

async function startUp(page: Page, devtools: CDPSession, url: string) {
  await page.goto(url);
  // The page may be ready before the browser has drawn it.
  await page.waitForFunction(() =>
    ['first-contentful-paint', 'app-ready'].every((name) => performance.getEntriesByName(name).length > 0),
  );
  const { metrics } = await devtools.send('Performance.getMetrics');
  const times = await page.evaluate(() => ({
    drawn: performance.getEntriesByName('first-contentful-paint')[0]?.startTime ?? Number.NaN,
    ready: performance.getEntriesByName('app-ready')[0]?.startTime ?? Number.NaN,
  }));
  return { ...times, script: (metrics.find(({ name }) => name === 'ScriptDuration')?.value ?? Number.NaN) * 1000 };
}

/**
 * From an empty window to the first drawing, and to the moment when only the splash's own time is left to wait. Beside
 * each time stands how many times as long it is as that of a page with one line of text on the same toolkit
 * (`emptyPage/`): the rest is what the app itself adds.
 */
export async function benchPage() {
  const standIn = await startStandIn({});
  const app = await servePage('dist');
  const emptyPage = await servePage('dist/emptyPage');
  const browser = await chromium.launch({ executablePath: findChromium() });

  async function open(url: string, slowdown: number) {
    const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
    await context.addInitScript((address) => Object.assign(window, { standInUrl: address }), standIn.url);
    const page = await context.newPage();
    const devtools = await context.newCDPSession(page);
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
    await devtools.send('Performance.enable');
    const times = await startUp(page, devtools, url);
    await context.close();
    return times;
  }

  for (const slowdown of [1, 6]) {
    const own: Times[] = [];
    const bare: Times[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      bare.push(await open(emptyPage.url, slowdown));
      own.push(await open(app.url, slowdown));
    }
    const compared = (what: keyof Times) => {
      const ms = median(own.map((times) => times[what]));
      return { ms, ratio: ms / median(bare.map((times) => times[what])) };
    };
    const say = (what: string, { ms, ratio }: Measured, verdict = '') =>
      console.log(`  ${what}: ${ms.toFixed(0)} ms, ${ratio.toFixed(1)} times the empty page${verdict}`);
    console.log(`Start-up, processor ${slowdown === 1 ? 'at full speed' : `slowed ${slowdown} times`}`);
    say('script', compared('script'));
    say('first drawing', compared('drawn'));
    const ready = compared('ready');
    say('ready behind the splash', ready, slowdown > 1 ? judge(ready.ratio, MOST_TIMES, `${MOST_TIMES} times`) : '');
    // The first drawing is the splash, which then stands for a while.
    const latest = Math.max(...own.map((times) => times.ready - times.drawn));
    const verdict = judge(latest, SPLASH_MS, `${SPLASH_MS} ms, as long as the splash stands`);
    console.log(`  ready after the splash came up: ${latest.toFixed(0)} ms, the latest of ${ROUNDS}${verdict}`);
  }
  await browser.close();
  app.close();
  emptyPage.close();
  await standIn.close();
}

/** The script that each form of the app loads. */
export function benchSizes() {
  const folder = 'dist/_expo/static/js';
  for (const platform of readdirSync(folder)) {
    const files = readdirSync(join(folder, platform)).filter((name) => /\.(js|hbc)$/.test(name));
    const bytes = files.reduce((sum, name) => sum + statSync(join(folder, platform, name)).size, 0);
    console.log(`Size of the ${platform} bundle: ${(bytes / 1e6).toFixed(2)} MB`);
  }
}
