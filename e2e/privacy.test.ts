import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page, Request } from 'playwright-core';
import { button, heading, openRoute, pressBack, setTestStage, signIn, tab } from './harness.ts';

const stage = setTestStage();

/** Everything that the page's origin keeps: databases, storages, caches and cookies, as one text. */
async function everythingKept(page: Page): Promise<string> {
  // The test runner's compiler marks functions with their names, by a helper that the page lacks.
  await page.evaluate('window.__name = (named) => named');
  return page.evaluate(async () => {
    const done = <Result>(request: IDBRequest<Result>) =>
      new Promise<Result>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error);
      });
    // Bytes are read as text, too.
    const write = (_: string, value: unknown) =>
      ArrayBuffer.isView(value) || value instanceof ArrayBuffer ? new TextDecoder('latin1').decode(value) : value;

    const kept: unknown[] = [{ ...localStorage }, { ...sessionStorage }, document.cookie];
    for (const { name = '' } of await indexedDB.databases()) {
      const database = await done(indexedDB.open(name));
      for (const store of database.objectStoreNames) {
        const content = database.transaction(store).objectStore(store);
        kept.push(name, await done(content.getAllKeys()), await done(content.getAll()));
      }
      database.close();
    }
    for (const name of await caches.keys()) {
      for (const { url } of await (await caches.open(name)).keys()) kept.push(url);
    }
    return JSON.stringify(kept, write);
  });
}

test('after a day of use and a sign-out the phone knows no number, name, address or text', async () => {
  const colleague = await stage.openPhone();
  await signIn(colleague.page, 'noor');
  await tab(colleague.page, 'Messages').click();
  await colleague.page.getByText('Show my code').waitFor();

  const { page } = await stage.openPhone();
  const calls: Request[] = [];
  page.on('request', (request) => {
    if (request.url().startsWith(stage.standIn.url) && request.resourceType() === 'fetch') calls.push(request);
  });
  const press = (name: string | RegExp) => button(page, name).click();

  await signIn(page, 'marisol');
  await press(/^Caveo/);
  await press('I understand');
  await page.keyboard.type('07700 900123');
  await press('Search phone');
  await page.getByRole('alert').getByText('High risk: do not engage').waitFor();

  await openRoute(page, 'CaveoShareResult', { sharedText: 'Meet me, 07700 900456' });
  await page.getByText('07700 900456').first().waitFor();

  await openRoute(page, 'CheckinLog');
  await page.getByLabel('Who').first().fill('Terrence Oakley');
  await page.getByLabel('Where').first().fill('14 Larkspur Gardens');
  const start = await button(page, /^Hold to start/).boundingBox();
  assert(start);
  await page.mouse.move(start.x + start.width / 2, start.y + start.height / 2);
  await page.mouse.down();
  await heading(page, 'Checking in').waitFor();
  await page.mouse.up();

  await press('Back to Kestrava');
  await tab(page, 'Messages').click();
  await press('Find someone by handle');
  await page.getByPlaceholder('exact handle').fill('noor');
  await page.keyboard.press('Enter');
  await press('Message them');
  await page.getByPlaceholder('Message', { exact: true }).fill('He said his name is Terrence');
  await page.keyboard.press('Enter');
  await page.getByText('Delivered').waitFor();

  const during = await everythingKept(page);
  assert.match(during, /07700 ?900123/, 'the search history is what this test would find');

  await pressBack(page);
  await pressBack(page);
  await tab(page, 'Account').click();
  await press('Log out');
  await button(page, 'I confirm and accept').waitFor();
  await page.waitForTimeout(1000);

  // The ids of the demo people hold their names; others are random.
  const kept = (await everythingKept(page)).toLowerCase().replace(/u-[a-z]+/g, 'id');
  const hers = ['900123', '900456', 'terrence', 'larkspur', 'marisol', 'noor', 'example.com', 'meet me'];
  assert.deepEqual(
    hers.filter((text) => kept.includes(text)),
    [],
  );

  // The browser sends this with calls whose answers it keeps nowhere.
  const cached = await Promise.all(
    calls.map(async (call) => (await call.allHeaders())['cache-control'] !== 'no-cache' && call.url()),
  );
  assert.deepEqual(cached.filter(Boolean), []);
});
