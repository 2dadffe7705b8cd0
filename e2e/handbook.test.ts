import assert from 'node:assert/strict';
import { after, before, beforeEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import { accessibilityFaults, type Stage, setStage, signIn } from './harness.ts';

let stage: Stage;
before(async () => {
  stage = await setStage();
});
beforeEach(() => stage.control('reset'));
after(() => stage.close());

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const openHandbook = (page: Page) => page.getByRole('tab', { name: 'Dar Ozor' }).click();
const back = (page: Page) => button(page, 'Back').click();

async function signedIn(username = 'noor') {
  const phone = await stage.openPhone({ context: { viewport: { width: 360, height: 640 } } });
  await signIn(phone.page, username);
  await phone.page.getByRole('tab', { name: 'Apps' }).waitFor();
  return phone;
}

/** What the phone keeps of the handbook, by key. */
const storedKeys = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<string[]>((resolve) => {
        const open = indexedDB.open('kestrava');
        open.onsuccess = () => {
          const read = open.result.transaction('values').objectStore('values').getAllKeys();
          read.onsuccess = () => resolve(read.result.map(String).filter((key) => key.startsWith('tc:')));
        };
      }),
  );

async function waitForStored(page: Page, documents: number) {
  while ((await storedKeys(page)).filter((key) => key.startsWith('tc:doc:')).length !== documents) {
    await page.waitForTimeout(50);
  }
}

test('what was opened once is read, searched and continued without a connection after a restart', async () => {
  const { page, complaints } = await signedIn();
  await openHandbook(page);
  await button(page, /^The Escort Code/).click();
  assert.deepEqual(await accessibilityFaults(page), []);
  await button(page, /^02 Hotels/).click();
  await page.getByText('Lobbies, lifts and key cards').waitFor();
  await page.getByRole('tab', { name: 'Dar Ozor' }).waitFor({ state: 'detached' });
  await button(page, 'Next ›').click();
  await page.getByText('Set the tone, then relax').waitFor();
  assert.deepEqual(await accessibilityFaults(page), []);
  await waitForStored(page, 6);

  await stage.control('rules', { path: '*', drop: true });
  await page.reload();
  await openHandbook(page);
  await button(page, /CONTINUE READING.*The Escort Code · 03 The first ten minutes/).click();
  await page.getByText('Set the tone, then relax').waitFor();
  await button(page, 'Contents').click();
  const contents = page.getByRole('dialog');
  await contents.getByRole('button', { name: /02 Hotels\s*read/ }).waitFor();
  assert.deepEqual(await accessibilityFaults(page), []);
  assert(await page.evaluate(() => window.phone.back()));
  await back(page);

  await button(page, 'Search').click();
  await page.getByPlaceholder(/^Search all/).fill('safety scissors');
  await page.getByText(/^1 result · search covers the 6 documents/).waitFor();
  assert.deepEqual(await accessibilityFaults(page), []);
  await button(page, /^The Playroom Code · 03 Ropes and cuffs/).click();
  await page.getByText('Never tie what you cannot untie').waitFor();
  assert.deepEqual(complaints, []);
});

test('the crisis card is one tap away before any list has come, and calls', async () => {
  const { page, complaints } = await signedIn();
  await stage.control('rules', { path: '/the-code', delayMs: 3000 });
  // A newer build is offered everywhere but here.
  await stage.control('release', { versionCode: 500 });
  await page.evaluate(() => {
    window.phone.background();
    window.phone.foreground();
  });
  const update = button(page, 'Update');
  await update.waitFor();
  await openHandbook(page);
  await button(page, /^If you are in danger right now/).click();
  await update.waitFor({ state: 'detached' });
  assert.deepEqual(await accessibilityFaults(page), []);
  await button(page, 'They will not leave').click();
  await page.getByText('Call your check-in person and say your code word.').waitFor();
  await button(page, 'Call 999').click();
  const calls = await page.evaluate(() => window.phone.calls.filter(({ module }) => module === 'Linking'));
  assert.deepEqual(
    calls.map(({ args }) => args),
    [['tel:999']],
  );
  await page.getByRole('tab', { name: 'Dar Ozor' }).waitFor();
  await back(page);
  await button(page, 'They will not leave').waitFor();
  await back(page);
  await button(page, /^The Stage Code/).waitFor();
  assert.deepEqual(complaints, []);
});

test('a list that does not come says so, and can be asked for again', async () => {
  const { page, complaints } = await signedIn();
  const refusal = { status: 503, body: { error: { message: 'Closed for the night.' } } };
  await stage.control('rules', { path: '/the-code', ...refusal, times: 1 });
  await openHandbook(page);
  await page.getByText('Closed for the night.').waitFor();
  await button(page, /^If you are in danger right now/).waitFor();
  await button(page, 'Try again').click();
  await button(page, /^The Stage Code/).waitFor();
  await page.getByText('Closed for the night.').waitFor({ state: 'detached' });
  assert.deepEqual(complaints, []);
});

test('the constellation leads into the documents', async () => {
  const { page, complaints } = await signedIn();
  await openHandbook(page);
  await button(page, 'Constellation').click();
  await page.getByText('The industry has no handbook.').waitFor();
  assert.deepEqual(await accessibilityFaults(page), []);
  await button(page, 'The Basics').click();
  await button(page, 'Start reading').click();
  await page.getByText('How to use Dar Ozor').waitFor();
  await back(page);
  await back(page);
  await button(page, 'The Basics, 8%').waitFor();
  assert.deepEqual(complaints, []);
});

test('signing out takes the reading along', async () => {
  const { page } = await signedIn();
  await openHandbook(page);
  await waitForStored(page, 6);
  await page.getByRole('tab', { name: 'Account' }).click();
  await button(page, /^Log out/).click();
  while ((await storedKeys(page)).length > 0) await page.waitForTimeout(50);
});
