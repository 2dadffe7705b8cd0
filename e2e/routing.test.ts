import assert from 'node:assert/strict';
import { after, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { type Phone, passFirstStart, type Stage, setStage, signIn } from './harness.ts';

let stage: Stage;
before(async () => {
  stage = await setStage();
});
after(() => stage.close());

const inMessenger = (page: Page) =>
  page.getByRole('tab', { name: 'Messages' }).and(page.locator('[aria-selected=true]'));
const launcher = (page: Page) => page.getByRole('tab', { name: 'Apps' });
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
  await page.getByRole('heading', { name: 'Enter your PIN' }).waitFor();
  await page.waitForTimeout(500);
  await page.getByLabel('PIN').pressSequentially('2580');
}

async function end({ complaints, context }: Phone) {
  assert.deepEqual(complaints, []);
  await context.close();
}

test('an alarm tapped after three minutes away leads, after the PIN, to the alarm', async () => {
  const phone = await lockedPhone();
  const { page } = phone;
  await page.evaluate((data) => {
    window.phone.foreground();
    window.phone.push(data, { opened: true });
  }, alarm);
  await unlock(page);
  await isGone(page).waitFor();
  await end(phone);
});

test('the alarm opens once more when a session renewed late brings the lock back', async () => {
  const phone = await lockedPhone();
  const { page } = phone;
  await stage.control('expire-tokens', { username: 'marisol' });
  await stage.control('rules', { path: '/auth/refresh', delayMs: 2500, times: 1 });
  await page.evaluate((data) => {
    window.phone.foreground();
    window.phone.push(data, { opened: true });
  }, alarm);
  await unlock(page);
  await page.getByRole('heading', { name: 'Enter your PIN' }).waitFor({ state: 'detached' });
  await unlock(page);
  await isGone(page).waitFor();
  await end(phone);
});

test('a button of the check-in notification calls for help behind the lock', async () => {
  const phone = await lockedPhone();
  const { page } = phone;
  await page.evaluate(() => {
    window.phone.action('help');
    window.phone.foreground();
  });
  await unlock(page);
  await page.getByText('3', { exact: true }).waitFor();
  await page.getByRole('button', { name: 'Cancel' }).click();
  await launcher(page).waitFor();
  await end(phone);
});

test('without a session the same button opens the emergency card, and no push leads anywhere', async () => {
  const phone = await stage.openPhone({ launch: { action: 'help', push: alarm } });
  const { page } = phone;
  await page.getByRole('button', { name: /999/ }).first().waitFor();
  assert.equal(await isGone(page).count(), 0);
  await end(phone);
});

test('an alarm comes out from under the messenger, a circle invitation waits beneath it', async () => {
  const phone = await stage.openPhone();
  const { page } = phone;
  await signIn(page, 'marisol');
  await page.getByRole('tab', { name: 'Messages' }).click();
  await inMessenger(page).waitFor();

  await stage.control('push', { username: 'marisol', data: { type: 'circle_invite' } });
  await page.waitForTimeout(800);
  assert.ok(await inMessenger(page).isVisible());

  await stage.control('push', { username: 'marisol', data: alarm });
  await isGone(page).waitFor();
  await end(phone);
});

test('what launched the app is followed once, when somebody has signed in', async () => {
  const phone = await stage.openPhone({ launch: { push: alarm } });
  const { page } = phone;
  await signIn(page, 'marisol');
  await isGone(page).waitFor();
  await page.getByRole('button', { name: 'Close' }).click();
  await page.getByRole('tab', { name: 'Account' }).click();
  await page.getByRole('button', { name: 'Log out' }).click();
  await page.getByRole('button', { name: 'I confirm and accept' }).click();
  await signIn(page, 'noor');
  await launcher(page).waitFor();
  await page.waitForTimeout(800);
  assert.equal(await isGone(page).count(), 0);
  await end(phone);
});
