import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Locator, Page } from 'playwright-core';
import { assertAccessible, button, heading, openRoute, pressBack, setTestStage, tab } from './harness.ts';

const stage = setTestStage();

const tile = (page: Page, name: string) => button(page, new RegExp(`^${name} by Kestrava`));

test('each tile does what its sub-app is ready for', async () => {
  const { page } = await stage.openPhoneOf('marisol');
  await button(page, /^New here/).waitFor();
  await assertAccessible(page);
  await tile(page, 'Arrangements').click();
  await page.getByText('Arrangements is coming soon.').waitFor();
  assert(await tile(page, 'Creator').isDisabled());

  await tile(page, 'Vendry').click();
  const card = page.getByRole('alertdialog', { name: 'Vendry is under maintenance' });
  await card.getByText('The shelves are being restocked.').waitFor();
  await card.getByText(/^Back by /).waitFor();
  await assertAccessible(page);
  // The card has the focus, and its tile gets it back.
  await card.and(page.locator(':focus')).waitFor();
  await page.keyboard.press('Escape');
  await card.waitFor({ state: 'detached' });
  await tile(page, 'Vendry').and(page.locator(':focus')).waitFor();

  await button(page, 'Close').click();
  await tile(page, 'Ovelo').click();
  await tab(page, 'Apps').waitFor({ state: 'detached' });
});

test('the second tap of a double tap presses nothing that has come under the finger', async () => {
  const { page } = await stage.openPhoneOf('marisol', { width: 360, height: 640 });
  const tapTwice = async (target: Locator, shown: Locator) => {
    await target.click();
    await shown.waitFor();
    // Said outright: on a busy machine, the browser would count two single taps.
    await page.mouse.down({ clickCount: 2 });
    await page.mouse.up({ clickCount: 2 });
    await page.waitForTimeout(600);
  };
  // The way to the settings stands where the bell was.
  await tapTwice(button(page, /^Notifications/), heading(page, 'Notifications'));
  assert.equal(await heading(page, 'Notification settings').count(), 0);

  // The answer to the question lies there.
  const question = page.getByRole('alertdialog');
  await openRoute(page, 'YourThree');
  await tapTwice(button(page, 'Remove').nth(1), question);
  assert(await question.isVisible());
});

test('whoever reaches a sub-app in maintenance another way is sent home with the reason', async () => {
  await stage.control('apps', { app_key: 'caveo', state: 'maintenance' });
  const { page } = await stage.openPhoneOf('marisol');
  await tile(page, 'Caveo').getByText('Under maintenance').waitFor();
  await openRoute(page, 'Search');
  const card = page.getByRole('alertdialog', { name: 'Caveo is under maintenance' });
  await button(card, 'OK').click();
  await tab(page, 'Apps').waitFor();
});

test('a finger that rests on the bar raises the alarm, also over the messenger and where motion is reduced', async () => {
  const { page } = await stage.openPhoneOf('marisol', { context: { reducedMotion: 'reduce' } });
  await tab(page, 'Messages').click();
  const place = await tab(page, 'Shout').boundingBox();
  assert(place);
  await page.mouse.move(place.x + 20, place.y + 20);
  await page.mouse.down();
  await page.waitForTimeout(1000);
  await page.mouse.move(place.x + 30, place.y + 12);
  await heading(page, 'Alert sent').waitFor();
  await page.mouse.up();
});

test('the tabs lead to their places and the back button leads home', async () => {
  const { page } = await stage.openPhoneOf('marisol');
  await tab(page, 'Messages').click();
  await tab(page, 'Account').click();
  await button(page, 'Log out').waitFor();
  assert.equal(await tab(page, 'Account').getAttribute('aria-selected'), 'true');
  await assertAccessible(page);
  assert(await pressBack(page));
  await tile(page, 'Caveo').waitFor();
  // The invitation to the tour is asked about once, and not at each return.
  await button(page, 'New here? Take the tour').waitFor();
  assert.equal(await stage.countCalls('GET', '/guide/tour-card'), 1);
});
