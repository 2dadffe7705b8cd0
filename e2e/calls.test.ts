import assert from 'node:assert/strict';
import { mkdtemp, writeFile } from 'node:fs/promises';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { after, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { DEMO_PASSWORD } from '../standin/seed.ts';
import { setTestStage } from './harness.ts';
import { servePage } from './pageServer.ts';

// Comes with tsx.
const { build } = createRequire(createRequire(import.meta.url).resolve('tsx'))('esbuild');

const stage = setTestStage();

/** A page that has the engines of the chats and calls, and shows nothing. */
let served: Awaited<ReturnType<typeof servePage>>;
before(async () => {
  const folder = await mkdtemp(join(tmpdir(), 'calls-'));
  const head = '<!doctype html><html lang="en"><title>Calls</title><script src="/page.js"></script>';
  await writeFile(join(folder, 'index.html'), head);
  await build({
    entryPoints: ['e2e/calls/page.ts'],
    bundle: true,
    outfile: join(folder, 'page.js'),
    format: 'iife',
    resolveExtensions: ['.web.tsx', '.web.ts', '.tsx', '.ts', '.js'],
    define: { 'process.env.NODE_ENV': '"test"', 'process.env': '{}' },
  });
  served = await servePage(folder);
});
after(() => served.close());

async function post(path: string, body: object, token?: string) {
  const headers = { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) };
  const response = await fetch(stage.standIn.url + path, { method: 'POST', headers, body: JSON.stringify(body) });
  return response.json();
}

/** A window with the chats of a demo person. */
async function openWindow(username: string) {
  const { accessToken } = await post('/auth/login', { email: `${username}@example.com`, password: DEMO_PASSWORD });
  const { token } = await post('/launcher/handoff-token', { targetApp: 'messenger' }, accessToken);
  const { page } = await stage.openPhone({ url: served.url });
  // A page that nobody has touched may not play sounds.
  await page.mouse.click(1, 1);
  // Whoever writes to her before has no keys to encrypt with.
  const published = page.waitForResponse('**/messenger/keys');
  const userId = await page.evaluate(([url, token]) => window.enter(url, token), [
    `${stage.standIn.url}/messenger`,
    token,
  ] as const);
  await published;
  return { page, userId };
}

const phase = (wanted: string) => (page: Page) =>
  page.waitForFunction((expected) => window.engine.chat.callState.phase === expected, wanted);

/** Waits until sound comes through so many connections. */
const hears = (page: Page, connections: number) =>
  page.waitForFunction(async (count) => {
    const heard = await window.heard();
    return heard.length === count && heard.every((energy) => energy > 0);
  }, connections);

test('two people hear each other, through the relay server and without it', async () => {
  const [noor, theo] = await Promise.all(['noor', 'theo'].map(openWindow));
  assert(noor && theo);
  const pages = [noor.page, theo.page];
  // A call rings with people who have written to each other.
  await theo.page.evaluate((peer) => window.engine.chat.registerPeer(peer, '@noor'), noor.userId);

  for (const isChecked of [false, true]) {
    if (isChecked) {
      await Promise.all([noor.page.evaluate(check, theo.userId), theo.page.evaluate(check, noor.userId)]);
    }
    await noor.page.evaluate((peer) => window.engine.chat.placeCall(peer), theo.userId);
    await phase('ringing')(theo.page);
    assert.equal(await theo.page.evaluate(() => window.engine.chat.callState.relayOnly), !isChecked);
    await theo.page.evaluate(() => window.engine.chat.acceptCall());
    await Promise.all(pages.map(phase('connected')));
    await Promise.all(pages.map((page) => hears(page, 1)));
    await theo.page.evaluate(() => window.engine.chat.hangupCall());
    await Promise.all(pages.map(phase('ended')));
    assert.deepEqual(await noor.page.evaluate(() => window.heard()), []);
  }
  const log = await noor.page.evaluate(() =>
    window.engine.chat.callLog().map(({ direction, outcome }) => `${direction} ${outcome}`),
  );
  assert.deepEqual(log, ['out connected', 'out connected']);
});

async function check(peer: string) {
  const { chat } = window.engine;
  await chat.safetyNumber(peer);
  chat.markChecked(peer);
  while (chat.safetyFor(peer).state !== 'checked') await new Promise((resolve) => setTimeout(resolve, 20));
}

/** The first failure is followed by another try, the second one ends the connection. */
function loseConnections() {
  for (const connection of window.connections.splice(0)) {
    Object.defineProperty(connection, 'iceConnectionState', { value: 'failed' });
    for (let failure = 0; failure < 2; failure += 1) connection.dispatchEvent(new Event('iceconnectionstatechange'));
  }
}

test('three people of a group hear each other, also after one of them was cut off', async () => {
  const people = await Promise.all(['marisol', 'ploy', 'imani'].map(openWindow));
  const [owner, ...others] = people;
  assert(owner);
  const group = await owner.page.evaluate(
    (ids) => window.engine.chat.createGroup(ids),
    others.map(({ userId }) => userId),
  );
  assert(group);
  for (const { page } of others) {
    await page.waitForFunction(() => window.engine.chat.groupInvites().length === 1);
    await page.evaluate((id) => window.engine.chat.acceptGroupInvite(id), group);
  }
  await owner.page.evaluate((id) => window.engine.chat.placeGroupCall(id), group);
  for (const { page } of others) {
    await page.waitForFunction(() => window.engine.chat.groupCallState.phase === 'ringing');
    await page.evaluate(() => window.engine.chat.joinGroupCall());
  }
  await Promise.all(people.map(({ page }) => hears(page, 2)));

  const [, , imani] = people;
  await imani?.page.evaluate(loseConnections);
  await Promise.all(people.map(({ page }) => hears(page, 2)));

  await owner.page.evaluate(() => window.engine.chat.hangupGroupCall());
  await Promise.all(others.map(({ page }) => hears(page, 1)));
});
