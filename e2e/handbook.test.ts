import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { assertAccessible, button, pressBack, putAway, setTestStage, tab } from './harness.ts';

const stage = setTestStage();

const LOW = { width: 360, height: 640 };

const openHandbook = (page: Page) => tab(page, 'Dar Ozor').click();
const back = (page: Page) => button(page, 'Back').click();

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
  const { page } = await stage.openPhoneOf('noor', LOW);
  await openHandbook(page);
  await button(page, /^The Escort Code/).click();
  await assertAccessible(page);
  await button(page, /^02 Hotels/).click();
  await page.getByText('Lobbies, lifts and key cards').waitFor();
  await tab(page, 'Dar Ozor').waitFor({ state: 'detached' });
  await button(page, 'Next ›').click();
  await page.getByText('Set the tone, then relax').waitFor();
  await assertAccessible(page);
  await waitForStored(page, 6);

  await stage.control('rules', { path: '*', drop: true });
  await page.reload();
  await openHandbook(page);
  await button(page, /CONTINUE READING.*The Escort Code · 03 The first ten minutes/).click();
  await page.getByText('Set the tone, then relax').waitFor();
  await button(page, 'Contents').click();
  const contents = page.getByRole('dialog');
  await button(contents, /02 Hotels\s*read/).waitFor();
  await assertAccessible(page);
  assert(await pressBack(page));
  await back(page);

  await button(page, 'Search').click();
  await page.getByPlaceholder(/^Search all/).fill('safety scissors');
  await page.getByText(/^1 result · search covers the 6 documents/).waitFor();
  await assertAccessible(page);
  await button(page, /^The Playroom Code · 03 Ropes and cuffs/).click();
  await page.getByText('Never tie what you cannot untie').waitFor();
});

test('the crisis card is one tap away before any list has come, and calls', async () => {
  const { page } = await stage.openPhoneOf('noor', LOW);
  await stage.control('rules', { path: '/the-code', delayMs: 3000 });
  // A newer build is offered everywhere but here.
  await stage.control('release', { versionCode: 500 });
  await putAway(page);
  const update = button(page, 'Update');
  await update.waitFor();
  await openHandbook(page);
  await button(page, /^If you are in danger right now/).click();
  await update.waitFor({ state: 'detached' });
  await assertAccessible(page);
  await button(page, 'They will not leave').click();
  await page.getByText('Call your check-in person and say your code word.').waitFor();
  await button(page, 'Call 999').click();
  const calls = await page.evaluate(() => window.phone.calls.filter(({ module }) => module === 'Linking'));
  assert.deepEqual(
    calls.map(({ args }) => args),
    [['tel:999']],
  );
  await tab(page, 'Dar Ozor').waitFor();
  await back(page);
  await button(page, 'They will not leave').waitFor();
  await back(page);
  await button(page, /^The Stage Code/).waitFor();
});

test('a list that does not come says so, and can be asked for again', async () => {
  const { page } = await stage.openPhoneOf('noor', LOW);
  const refusal = { status: 503, body: { error: { message: 'Closed for the night.' } } };
  await stage.control('rules', { path: '/the-code', ...refusal, times: 1 });
  await openHandbook(page);
  await page.getByText('Closed for the night.').waitFor();
  await button(page, /^If you are in danger right now/).waitFor();
  await button(page, 'Try again').click();
  await button(page, /^The Stage Code/).waitFor();
  await page.getByText('Closed for the night.').waitFor({ state: 'detached' });
});

test('the constellation leads into the documents', async () => {
  const { page } = await stage.openPhoneOf('noor', LOW);
  await openHandbook(page);
  await button(page, 'Constellation').click();
  await page.getByText('The industry has no handbook.').waitFor();
  await assertAccessible(page);
  await button(page, 'The Basics').click();
  await button(page, 'Start reading').click();
  await page.getByText('How to use Dar Ozor').waitFor();
  await back(page);
  await back(page);
  await button(page, 'The Basics, 8%').waitFor();
});

test('signing out takes the reading along', async () => {
  const { page } = await stage.openPhoneOf('noor', LOW);
  await openHandbook(page);
  await waitForStored(page, 6);
  await tab(page, 'Account').click();
  await button(page, /^Log out/).click();
  while ((await storedKeys(page)).length > 0) await page.waitForTimeout(50);
});
