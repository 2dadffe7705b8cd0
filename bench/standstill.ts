import type { Page } from 'playwright-core';
import { WebSocket } from 'ws';
import { openChatEngine } from '#/messenger/chat/engine';
import { createRest } from '#/messenger/core/rest';
import { createMessengerAuth } from '#/messenger/core/session';
import { createTestPhone } from '#/messenger/core/testing/phone';
import { type Stage, setStage } from '../e2e/harness.ts';
import { DEMO_PASSWORD } from '../standin/seed.ts';
import { bundleForPage } from './bundle.ts';
import { slowDown } from './drawing.ts';
import type { Filling } from './fillChats.ts';

const SLOWDOWN = 4;
const TEXTS = 500;
/** In milliseconds. A finger that comes down meanwhile is answered this much later. */
const LONGEST = 200;
const NEW: Filling = { conversations: 3, groups: 1, messages: 30, isRead: true };
const YEAR_OLD: Filling = { conversations: 300, groups: 20, messages: 60_000, isRead: true };

/** The longest time in which the page could answer no touch, until `isOver` holds in it. */
async function longestStandstill(page: Page, begin: () => Promise<unknown>, isOver: () => Promise<unknown>) {
  await page.evaluate(() => {
    const beat = { last: performance.now(), longest: 0 };
    Object.assign(window, { beat });
    setInterval(() => {
      const now = performance.now();
      beat.longest = Math.max(beat.longest, now - beat.last);
      beat.last = now;
    }, 5);
  });
  await begin();
  await isOver();
  return page.evaluate(() => (window as unknown as { beat: { longest: number } }).beat.longest);
}

/** Somebody else's phone, without a page. */
async function openMessengerOf(stage: Stage, username: string) {
  const ask = async (path: string, body: object, token = '') => {
    const headers = { 'content-type': 'application/json', authorization: `Bearer ${token}` };
    const answer = await fetch(stage.standIn.url + path, { method: 'POST', headers, body: JSON.stringify(body) });
    return answer.json();
  };
  const { accessToken } = await ask('/auth/login', { email: `${username}@example.com`, password: DEMO_PASSWORD });
  const { token } = await ask('/launcher/handoff-token', { targetApp: 'messenger' }, accessToken);
  const url = `${stage.standIn.url}/messenger`;
  const rest = createRest(url);
  const records = createTestPhone().store;
  const auth = createMessengerAuth({ rest, records, url });
  await auth.start(token);
  const engine = await openChatEngine({ auth, rest, records });
  return {
    chat: engine.chat,
    async close() {
      auth.close();
      await engine.close();
    },
  };
}

type Fill = 'fillChats' | 'fillOlderRecord';

/** Noor's phone, slowed, with Messages still closed over what is stored there. */
async function openFilledPhone(stage: Stage, filling: Filling, fill: Fill) {
  const { page, context } = await stage.openPhoneOf('noor');
  const messages = page.getByRole('tab', { name: 'Messages' });
  await messages.click();
  await page.getByText('Nothing here yet').waitFor();
  // The keys are made at the first start.
  await page.waitForTimeout(3000);
  await page.reload();
  await messages.waitFor();
  await page.addScriptTag({ content: await bundleForPage('bench/browser/messenger.ts') });
  await page.evaluate(([name, given]) => window[name]('u-noor', given), [fill, filling] as const);
  await page.reload();
  await messages.waitFor();
  await page.waitForTimeout(2500);
  await slowDown(page, SLOWDOWN);
  return { page, context };
}

async function timeOpening(page: Page) {
  const start = performance.now();
  let taken = 0;
  const longest = await longestStandstill(
    page,
    () => page.getByRole('tab', { name: 'Messages' }).click(),
    async () => {
      await page
        .getByText(/See you at eight/)
        .first()
        .waitFor({ timeout: 120_000 });
      taken = performance.now() - start;
      await page.waitForTimeout(3000);
    },
  );
  say(`opening Messages, which takes ${taken.toFixed(0)} ms`, longest);
}

async function timeArrival(stage: Stage, page: Page) {
  // A phone in the background has no connection: the relay keeps the texts for it.
  await page.evaluate(() => window.phone.background());
  const sender = await openMessengerOf(stage, 'marisol');
  for (let text = 1; text <= TEXTS; text += 1) sender.chat.send('u-noor', `text ${text}.`);
  while (sender.chat.messagesFor('u-noor').some(({ status }) => status === 'sending')) await page.waitForTimeout(100);
  const longest = await longestStandstill(
    page,
    () => page.evaluate(() => window.phone.foreground()),
    () => page.getByText(`text ${TEXTS}.`).first().waitFor({ timeout: 120_000 }),
  );
  await sender.close();
  say(`${TEXTS} texts that had waited`, longest);
}

function say(what: string, ms: number) {
  const verdict = ms <= LONGEST ? 'good' : 'TOO LONG';
  console.log(`    ${what}: ${ms.toFixed(0)} ms   ${verdict}: at most ${LONGEST} ms`);
}

/** What keeps the app from answering a touch: a messenger that was used for a year, beside a new one. */
export async function benchStandstill() {
  Object.assign(globalThis, { WebSocket });
  const stage = await setStage();
  console.log(`\nThe longest standstill of the page, processor slowed ${SLOWDOWN} times`);
  for (const [what, filling, fill] of [
    ['a new account', NEW, 'fillChats'],
    ['an account that is a year old', YEAR_OLD, 'fillChats'],
    ["the same in an older install's one record, which has to be opened whole", YEAR_OLD, 'fillOlderRecord'],
  ] as const) {
    console.log(`  ${what}`);
    const { page, context } = await openFilledPhone(stage, filling, fill);
    await timeOpening(page);
    if (fill === 'fillChats') await timeArrival(stage, page);
    await context.close();
    await stage.control('reset');
  }
  await stage.close();
}
