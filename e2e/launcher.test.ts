import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { accessibilityFaults, type Phone, type Stage, setStage, signIn } from './harness.ts';

let stage: Stage;
before(async () => {
  stage = await setStage();
});
after(() => stage.close());

async function signedIn(options = {}): Promise<Phone> {
  const phone = await stage.openPhone(options);
  await signIn(phone.page, 'marisol');
  await tab(phone.page, 'Apps').waitFor();
  return phone;
}

const tab = (page: Page, name: string) => page.getByRole('tab', { name });
const tile = (page: Page, name: string) => page.getByRole('button', { name: new RegExp(`^${name} by Kestrava`) });

test('each tile does what its sub-app is ready for', async () => {
  const { page, complaints } = await signedIn();
  await page.getByRole('button', { name: /^New here/ }).waitFor();
  assert.deepEqual(await accessibilityFaults(page), []);
  await tile(page, 'Arrangements').click();
  await page.getByText('Arrangements is coming soon.').waitFor();
  assert(await tile(page, 'Creator').isDisabled());

  await tile(page, 'Vendry').click();
  const card = page.getByRole('alertdialog', { name: 'Vendry is under maintenance' });
  await card.getByText('The shelves are being restocked.').waitFor();
  await card.getByText(/^Back by /).waitFor();
  assert.deepEqual(await accessibilityFaults(page), []);
  assert(await page.evaluate(() => window.phone.back()));
  await card.waitFor({ state: 'detached' });

  await page.getByRole('button', { name: 'Close' }).click();
  await tile(page, 'Ovelo').click();
  await tab(page, 'Apps').waitFor({ state: 'detached' });
  assert.deepEqual(complaints, []);
});

test('whoever reaches a sub-app in maintenance another way is sent home with the reason', async () => {
  await stage.control('apps', { app_key: 'caveo', state: 'maintenance' });
  const { page, complaints } = await signedIn();
  await tile(page, 'Caveo').getByText('Under maintenance').waitFor();
  await page.evaluate(() => window.phone.navigate('Search'));
  const card = page.getByRole('alertdialog', { name: 'Caveo is under maintenance' });
  await card.getByRole('button', { name: 'OK' }).click();
  await tab(page, 'Apps').waitFor();
  await stage.control('apps', { app_key: 'caveo', state: 'live' });
  assert.deepEqual(complaints, []);
});

test('a finger that rests on the bar raises the alarm, also over the messenger and where motion is reduced', async () => {
  const { page, complaints } = await signedIn({ context: { reducedMotion: 'reduce' } });
  await tab(page, 'Messages').click();
  const place = await tab(page, 'Shout').boundingBox();
  assert(place);
  await page.mouse.move(place.x + 20, place.y + 20);
  await page.mouse.down();
  await page.waitForTimeout(1000);
  await page.mouse.move(place.x + 30, place.y + 12);
  await page.getByRole('heading', { name: 'Alert sent' }).waitFor();
  await page.mouse.up();
  assert.deepEqual(complaints, []);
});

test('the tabs lead to their places and the back button leads home', async () => {
  const { page, complaints } = await signedIn();
  await tab(page, 'Messages').click();
  await tab(page, 'Account').click();
  await page.getByRole('button', { name: 'Log out' }).waitFor();
  assert.equal(await tab(page, 'Account').getAttribute('aria-selected'), 'true');
  assert.deepEqual(await accessibilityFaults(page), []);
  assert(await page.evaluate(() => window.phone.back()));
  await tile(page, 'Caveo').waitFor();
  assert.deepEqual(complaints, []);
});
