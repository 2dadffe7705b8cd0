import type { Page } from 'playwright-core';
import { setStage, signIn } from '../e2e/harness.ts';
import { bundleForPage } from './bundle.ts';
import { sayTimes, slowDown, timeToDraw } from './drawing.ts';
import { median } from './measure.ts';

const LONG = 5000;
const SHORT = 50;
const ROUNDS = 4;

/** The last row of the thread stands above its composer. The list of chats shows the same text before. */
const isThreadDrawn = (text: string) =>
  document.querySelector('[placeholder=Message]') !== null && document.body.textContent?.includes(text) === true;

/** From the answer that signs the messenger in to the drawing of its list. */
const timeToInbox = (page: Page, handle: string) =>
  page.evaluate(async (name) => {
    while (!document.body.textContent?.includes(name)) await new Promise(requestAnimationFrame);
    const drawn = performance.now();
    const answers = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    const signedIn = answers.find((entry) => entry.name.endsWith('/messages/auth/handoff'));
    return drawn - (signedIn?.responseEnd ?? Number.NaN);
  }, handle);

/** The longest pause between two drawings while the list under the pointer is scrolled. */
async function longestPauseOfScroll(page: Page, distance = -400) {
  const pauses = page.evaluate(async () => {
    let longest = 0;
    let last = performance.now();
    const end = last + 1500;
    while (last < end) {
      const now = await new Promise<number>(requestAnimationFrame);
      longest = Math.max(longest, now - last);
      last = now;
    }
    return longest;
  });
  for (let step = 0; step < 12; step += 1) {
    await page.mouse.wheel(0, distance);
    await page.waitForTimeout(80);
  }
  return pauses;
}

const WORK = ['ScriptDuration', 'LayoutDuration', 'RecalcStyleDuration'];

/** How long the page works on one letter. */
async function workOfLetters(page: Page, letters: string) {
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Performance.enable');
  const worked = async () => {
    const { metrics } = await devtools.send('Performance.getMetrics');
    return metrics.reduce((sum, { name, value }) => sum + (WORK.includes(name) ? value * 1000 : 0), 0);
  };
  await page.getByPlaceholder('Message', { exact: true }).press('a');
  await page.waitForTimeout(500);
  const before = await worked();
  for (const letter of letters) await page.keyboard.press(letter);
  return ((await worked()) - before) / letters.length;
}

/** The messenger of somebody who has used it for long. */
export async function benchMessenger() {
  const stage = await setStage();
  const { page } = await stage.openPhone();
  await signIn(page, 'noor');
  await page.getByRole('tab', { name: 'Messages' }).waitFor();
  const openMessenger = () => page.getByRole('tab', { name: 'Messages' }).click();
  await openMessenger();
  await page.getByText('Nothing here yet').waitFor();
  // The keys are made at the first start.
  await page.waitForTimeout(3000);
  const script = await bundleForPage('bench/browser/messenger.ts');
  const restartWith = async (threads: Record<string, number>) => {
    await page.reload();
    await page.getByRole('tab', { name: 'Messages' }).waitFor();
    await page.addScriptTag({ content: script });
    await page.evaluate((counts) => window.fillMessenger('u-noor', counts), threads);
    await page.reload();
  };

  await restartWith({});
  const inboxes: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    // The app itself has started by then.
    await page.waitForTimeout(2500);
    await openMessenger();
    inboxes.push(await timeToInbox(page, '@peer'));
    await page.reload();
  }
  sayTimes('The list of chats after signing in, over 10,000 messages', inboxes, 500);
  await restartWith({ short: SHORT, long: LONG });
  await openMessenger();

  const open = async (handle: string, rows: number) => {
    const row = page.getByRole('button', { name: new RegExp(`@?${handle}\\b`) }).first();
    await row.waitFor();
    return timeToDraw(page, () => row.click(), isThreadDrawn, `${handle} ${rows - 1}`);
  };
  const back = () => page.getByRole('button', { name: 'Back', exact: true }).last().click();

  await open('long', LONG);
  sayTimes(
    `The work on a letter, under ${LONG} messages`,
    [await workOfLetters(page, 'see you at eight, the usual place')],
    8,
  );
  await back();

  await slowDown(page, 6);
  const inbox: number[] = [];
  await page.mouse.move(195, 500);
  for (let round = 0; round < ROUNDS; round += 1) inbox.push(await longestPauseOfScroll(page, round % 2 ? -300 : 300));
  sayTimes('Scrolling 200 chats, slowed 6 times', inbox, 100);
  const times = { openLong: [] as number[], openShort: [] as number[], long: [] as number[], short: [] as number[] };
  for (let round = 0; round < ROUNDS; round += 1) {
    times.openShort.push(await open('short', SHORT));
    times.short.push(await longestPauseOfScroll(page));
    await back();
    times.openLong.push(await open('long', LONG));
    times.long.push(await longestPauseOfScroll(page));
    await back();
  }
  sayTimes(`Opening ${LONG} messages, slowed 6 times`, times.openLong, 1.5 * median(times.openShort));
  sayTimes(`Scrolling ${LONG} messages, slowed 6 times`, times.long, 2 * median(times.short));
  await stage.close();
}
