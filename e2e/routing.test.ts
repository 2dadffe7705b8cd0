import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import {
  button,
  heading,
  openRoute,
  type Phone,
  PIN,
  passFirstStart,
  pressBack,
  putAway,
  setTestStage,
  signIn,
  tab,
} from './harness.ts';

const stage = setTestStage();

const inMessenger = (page: Page) => tab(page, 'Messages').and(page.locator('[aria-selected=true]'));
const launcher = (page: Page) => tab(page, 'Apps');
const isGone = (page: Page) => page.getByText('This alert is no longer active.');
const alarm = { type: 'alarm', alarm_id: 'long-gone', owner_name: 'Noor' };

async function lockedPhone(): Promise<Phone> {
  const phone = await stage.openPhone({ isFirstStart: true });
  const { page } = phone;
  await passFirstStart(page, 'marisol');
  await launcher(page).waitFor();
  // Three minutes pass outside the app.
  await page.evaluate(() => {
    const now = Date.now;
    window.phone.background();
    Date.now = () => now() + 180000;
  });
  return phone;
}

async function unlock(page: Page) {
  await heading(page, 'Enter your PIN').waitFor();
  await page.waitForTimeout(500);
  await page.getByLabel('PIN').pressSequentially(PIN);
}

test('an alarm tapped after three minutes away leads, after the PIN, to the alarm', async () => {
  const { page } = await lockedPhone();
  await page.evaluate((data) => {
    window.phone.foreground();
    window.phone.push(data, { opened: true });
  }, alarm);
  await unlock(page);
  await isGone(page).waitFor();
});

test('the lock of a session that is renewed late waits for the alarm', async () => {
  const { page } = await lockedPhone();
  await stage.control('expire-tokens', { username: 'marisol' });
  await stage.control('rules', { path: '/auth/refresh', delayMs: 2500, times: 1 });
  await page.evaluate((data) => {
    window.phone.foreground();
    window.phone.push(data, { opened: true });
  }, alarm);
  await unlock(page);
  await page.getByLabel('PIN').waitFor({ state: 'detached' });
  await putAway(page, 1);
  await isGone(page).waitFor();
  await page.waitForTimeout(2500);
  await button(page, 'Close').click();
  await unlock(page);
  await launcher(page).waitFor();
  // What a gate has taken away, or she has left, does not come back.
  await page.waitForTimeout(800);
  assert.equal(await isGone(page).count(), 0);
});

test('a button of the check-in notification calls for help behind the lock', async () => {
  const { page } = await lockedPhone();
  await page.evaluate(() => {
    window.phone.action('help');
    window.phone.foreground();
  });
  await unlock(page);
  await page.getByText('3', { exact: true }).waitFor();
  await button(page, 'Cancel').click();
  await launcher(page).waitFor();
});

test('an alarm opens at the next start where the tap on its notification was lost, until its page was seen', async () => {
  const { page: marisol } = await stage.openPhoneOf('marisol');
  await openRoute(marisol, 'AlarmCountdown');
  await heading(marisol, 'Alert sent').waitFor();

  const { page: noor } = await stage.openPhoneOf('noor');
  await heading(noor, 'Marisol').waitFor();
  assert(await pressBack(noor));
  await noor.reload();
  await button(noor, /Marisol needs help/).waitFor();
  await noor.waitForTimeout(800);
  assert.equal(await heading(noor, 'Marisol').count(), 0);
});

test('without a session the same button opens the emergency card, and no push leads anywhere', async () => {
  const { page } = await stage.openPhone({ launch: { action: 'help', push: alarm } });
  await button(page, /999/).first().waitFor();
  assert.equal(await isGone(page).count(), 0);
});

test('an alarm comes out from under the messenger, a circle invitation waits until it has closed', async () => {
  const { page } = await stage.openPhone();
  await signIn(page, 'marisol');
  await tab(page, 'Messages').click();
  await inMessenger(page).waitFor();

  await stage.control('push', { username: 'marisol', data: { type: 'circle_invite' } });
  await page.waitForTimeout(800);
  assert.ok(await inMessenger(page).isVisible());

  await tab(page, 'Apps').click();
  await heading(page, 'Your three').first().waitFor();

  assert(await pressBack(page));
  await tab(page, 'Messages').click();
  await stage.control('push', { username: 'marisol', data: alarm });
  await isGone(page).waitFor();
});

test('what launched the app is followed once, when somebody has signed in', async () => {
  const { page } = await stage.openPhone({ launch: { push: alarm } });
  await signIn(page, 'marisol');
  await isGone(page).waitFor();
  await button(page, 'Close').click();
  await tab(page, 'Account').click();
  await button(page, 'Log out').click();
  await button(page, 'I confirm and accept').click();
  await signIn(page, 'noor');
  await launcher(page).waitFor();
  await page.waitForTimeout(800);
  assert.equal(await isGone(page).count(), 0);
});

test('an alarm opens over a page that could not be drawn', async () => {
  const { page, complaints } = await stage.openPhoneOf('marisol');
  // This page needs a post.
  await openRoute(page, 'ShoutPost');
  await button(page, 'Try again').waitFor();
  assert.notDeepEqual(complaints.splice(0), []);
  await page.evaluate((data) => window.phone.push(data), alarm);
  await isGone(page).waitFor();
});

test('a messenger that could not be drawn opens anew', async () => {
  const { page, complaints } = await stage.openPhoneOf('marisol');
  await tab(page, 'Messages').click();
  await button(page, 'New').waitFor();
  // This page needs a peer.
  await page.evaluate(() => window.phone.navigateInMessenger('Conversation'));
  await button(page, 'Try again').click();
  await button(page, 'New').waitFor();
  assert.notDeepEqual(complaints.splice(0), []);
});
