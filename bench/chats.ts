/*
 * Times the store of the chats in three ways: opening it when it is full, appending a row to it,
 * and taking a message from the relay's frame to its thread. The opening is timed on a test phone
 * in Node and again in a real browser, where a bundled script fills and reads the page's own
 * stores. benchChats runs the parts one after another and prints each beside its limit.
 */
import { chromium } from 'playwright-core';
import { WebSocket } from 'ws';
import { openChatStore } from '#/messenger/chat/store/chatStore';
import { openWorld } from '#/messenger/chat/testing/people';
import { createTestPhone } from '#/messenger/core/testing/phone';
import { findChromium } from '../e2e/chromium.ts';
import { servePage } from '../e2e/pageServer.ts';
import { bundleForPage } from './bundle.ts';
import { fillChats, someRow, usual } from './fillChats.ts';
import { compare, line, median, time, title } from './measure.ts';

const runs = 5;

async function readOnPhone() {
  const phone = createTestPhone();
  await fillChats(phone.store);
  const times: number[] = [];
  for (let run = 0; run < runs; run += 1) {
    // The restart comes before the clock starts, so its own time is not counted.
    phone.restart();
    const start = performance.now();
    await openChatStore(phone.store, 'me', Date.now);
    times.push(performance.now() - start);
  }
  // Other work on the machine can only add time, so the shortest run comes nearest to the true
  // cost.
  return Math.min(...times);
}

/** The same in a browser, whose stores answer one by one. */
async function readInBrowser() {
  const script = await bundleForPage('bench/browser/chats.ts');
  const served = await servePage('bench/browser');
  const browser = await chromium.launch({ executablePath: findChromium() });
  const times: number[] = [];
  for (let run = 0; run < runs; run += 1) {
    // A new context starts with empty storage, so each run fills and reads the same amount.
    const context = await browser.newContext();
    const page = await context.newPage();
    await page.goto(`${served.url}/page.html`);
    await page.addScriptTag({ content: script });
    times.push(await page.evaluate(() => window.readChats()));
    await context.close();
  }
  await browser.close();
  served.close();
  return Math.min(...times);
}

/** Filing one text, without its way to the phone's store. */
async function benchFiling() {
  const stores = await Promise.all(
    [true, false].map(async (isFull) => {
      const phone = createTestPhone();
      if (isFull) await fillChats(phone.store);
      phone.restart();
      const store = await openChatStore(phone.store, 'me', Date.now);
      // Replaced only after the filling, whose rows have to reach the phone.
      store.records.saveSecure = async () => {};
      let id = 0;
      // The conversation is chosen before id goes up: the first row is "new 1" in u-0, the 201st
      // is "new 201" in u-0 again.
      return () => store.messages.append(`u-${id % usual.conversations}`, someRow(`new ${(id += 1)}`));
    }),
  );
  const [full, empty] = stores;
  if (full && empty) line('filing a message, beside an empty store', await compare(full, empty, 2000), 1.5);
}

/** From the relay's frame to the row in its thread, on a phone with many messages. */
async function benchReceiving() {
  Object.assign(globalThis, { WebSocket });
  const world = await openWorld();
  const phone = createTestPhone();
  await fillChats(phone.store, 'u-theo');
  const [noor, theo] = [await world.open('noor'), await world.open('theo', {}, phone)];
  const times: number[] = [];
  for (let run = 0; run < 20; run += 1) {
    // Both listeners stand before the text is sent, so neither moment can be missed. With run at
    // 3, the thread has to hold four rows before this one resolves.
    const there = new Promise<number>((resolve) => {
      const stop = theo.engine.subscribe(() => {
        if (theo.chat.messagesFor(noor.userId).length <= run) return;
        stop();
        resolve(performance.now());
      });
    });
    const arrived = new Promise<number>((resolve) => {
      const stop = theo.auth.actions.subscribeIncoming(() => {
        stop();
        resolve(performance.now());
      });
    });
    noor.chat.send(theo.userId, `text ${run}`);
    times.push((await there) - (await arrived));
    // What follows within a tenth of a second is shown together with the next.
    await new Promise((resolve) => setTimeout(resolve, 150));
  }
  await world.reset();
  await world.close();
  return median(times);
}

/** What is kept of the chats is read at the start, and written page by page. */
export async function benchChats() {
  title(`The messenger's chats: ${usual.messages.toLocaleString('en')} messages, ${usual.conversations} conversations`);
  time('reading them at the start', await readOnPhone(), 300);
  time('reading them at the start, in a browser', await readInBrowser(), 300);
  await benchFiling();
  time('from the frame of a text to its row', await benchReceiving(), 50);
}
