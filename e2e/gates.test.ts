import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import {
  assertAccessible,
  button,
  enterPin,
  heading,
  openRoute,
  pressBack,
  putAway,
  setTestStage,
  signIn,
  tab,
} from './harness.ts';

const stage = setTestStage();

const launcher = (page: Page) => tab(page, 'Apps');

/** Waits for a screen and checks its accessibility. */
async function arriveAt(page: Page, name: string) {
  await heading(page, name).waitFor();
  await assertAccessible(page);
}

test('a first start leads through every gate, in their order, to the launcher', async () => {
  const { page } = await stage.openPhone({ isFirstStart: true, locale: 'th-TH' });

  await arriveAt(page, 'เลือกภาษาของคุณ');
  assert.ok(await page.getByRole('radio', { name: 'ไทย' }).isChecked());
  await page.getByRole('radio', { name: 'English' }).click();
  await heading(page, 'Choose your language').waitFor();
  await button(page, 'Continue').click();

  await arriveAt(page, 'Kestrava 18+ Only');
  await button(page, 'I confirm and accept').click();

  await signIn(page, 'rafa');
  await arriveAt(page, 'Set a PIN');
  await enterPin(page, 'Set a PIN');
  await enterPin(page, 'Confirm your PIN');

  await arriveAt(page, 'Confirm your date of birth');
  await page.getByLabel('Date of birth').fill('1992-02-30');
  await button(page, 'Continue').click();
  await page.getByText("That date of birth isn't a real date.").waitFor();
  await page.getByLabel('Date of birth').fill('1992-02-29');
  await button(page, 'Continue').click();
  await launcher(page).waitFor();

  await putAway(page, 1);
  assert.ok(await launcher(page).isVisible());
  await putAway(page, 3);
  await enterPin(page, 'Enter your PIN');
  await launcher(page).waitFor();
});

test('whoever is too young reads that the account is closed, and is signed out by the one button', async () => {
  const { page } = await stage.openPhone();
  await signIn(page, 'rafa');
  await page.getByLabel('Date of birth').fill(`${new Date().getFullYear() - 17}-01-01`);
  await button(page, 'Continue').click();

  const notice = page.getByRole('alertdialog', { name: 'Account closed' });
  await notice.waitFor();
  await pressBack(page);
  await page.mouse.click(195, 20);
  assert.ok(await notice.isVisible());
  await button(page, 'OK').click();
  await heading(page, 'Kestrava 18+ Only').waitFor();
});

test('a build below the minimum is stopped, and goes on once the minimum is lowered', async () => {
  const { page } = await stage.openPhone();
  await signIn(page, 'marisol');
  await launcher(page).waitFor();

  await stage.control('release', { versionCode: 999, apkUrl: 'https://kestrava.example/new.apk' });
  await putAway(page, 1);
  const offer = page.getByText('Update available');
  await offer.waitFor();
  // Neither the launcher's line on the user's safety nor an alarm's own buttons may lie under it.
  const safety = await button(page, 'Check in on me').boundingBox();
  const banner = await button(page, 'Update').boundingBox();
  assert.ok(safety && banner && safety.y + safety.height < banner.y);
  await openRoute(page, 'AlarmTruth');
  await offer.waitFor({ state: 'detached' });
  await pressBack(page);
  await offer.waitFor();
  await button(page, 'Dismiss').click();

  await stage.control('release', { minSupportedCode: 999 });
  await putAway(page, 1);
  await arriveAt(page, 'Update required');
  await button(page, 'Update now').click();
  const opened = await page.evaluate(() => window.phone.calls.filter(({ method }) => method === 'openURL'));
  assert.deepEqual(opened.at(-1)?.args, ['https://kestrava.example/new.apk']);
  // Held, the place of the tab bar still leads to an alarm.
  await button(page, 'Update now').hover();
  await page.mouse.down();
  await heading(page, 'Raising the alarm').waitFor();
  await page.mouse.up();
  await button(page, 'Cancel').click();
  await heading(page, 'Update required').waitFor();

  await stage.control('release', { minSupportedCode: 400 });
  await putAway(page, 1);
  await launcher(page).waitFor();
  assert.equal(await page.getByText('Update available').count(), 0);
});
