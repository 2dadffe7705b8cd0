import { readdirSync, statSync } from 'node:fs';
import { join } from 'node:path';
import { type CDPSession, chromium, type Page } from 'playwright-core';
import { findChromium } from '../e2e/chromium.ts';
import { servePage } from '../e2e/pageServer.ts';
import { startStandIn } from '../standin/server.ts';
import { median } from './measure.ts';

const ROUNDS = 5;
const SPLASH_MS = 2000;
const YARDSTICK = '200,000 records of JSON';

/** Reading a fixed JSON text on the same processor, in the browser's own code: what every time below is compared with. */
const yardstick = (page: Page) =>
  page.evaluate(() => {
    const text = JSON.stringify(Array.from({ length: 200000 }, (_, id) => ({ id, name: `entry ${id}` })));
    const start = performance.now();
    JSON.parse(text);
    return performance.now() - start;
  });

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

/** From an empty window to the first drawing, and to the moment when only the splash's own time is left to wait. */
export async function benchPage() {
  const standIn = await startStandIn({});
  const served = await servePage('dist');
  const browser = await chromium.launch({ executablePath: findChromium() });
  for (const slowdown of [1, 6]) {
    const runs: Awaited<ReturnType<typeof startUp>>[] = [];
    const yardsticks: number[] = [];
    for (let round = 0; round < ROUNDS; round += 1) {
      const context = await browser.newContext({ viewport: { width: 390, height: 844 } });
      await context.addInitScript((address) => Object.assign(window, { standInUrl: address }), standIn.url);
      const page = await context.newPage();
      const devtools = await context.newCDPSession(page);
      await devtools.send('Emulation.setCPUThrottlingRate', { rate: slowdown });
      await devtools.send('Performance.enable');
      yardsticks.push(await yardstick(page));
      runs.push(await startUp(page, devtools, served.url));
      await context.close();
    }
    const reading = median(yardsticks);
    const say = (what: string, time: number) =>
      console.log(`  ${what}: ${time.toFixed(0)} ms, ${(time / reading).toFixed(1)} times reading ${YARDSTICK}`);
    console.log(`Start-up, processor ${slowdown === 1 ? 'at full speed' : `slowed ${slowdown} times`}`);
    say('script', median(runs.map(({ script }) => script)));
    say('first drawing', median(runs.map(({ drawn }) => drawn)));
    const ready = median(runs.map(({ ready }) => ready));
    say('ready behind the splash', ready);
    if (ready > SPLASH_MS) console.log(`  The splash, which stands for ${SPLASH_MS} ms, has to wait for the app.`);
  }
  await browser.close();
  served.close();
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
