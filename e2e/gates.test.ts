import assert from 'node:assert/strict';
import { after, afterEach, before, test } from 'node:test';
import type { Page } from 'playwright-core';
import { accessibilityFaults, type Phone, type Stage, setStage, signIn } from './harness.ts';

let stage: Stage;
let phone: Phone;

before(async () => {
  stage = await setStage();
});
after(() => stage.close());
afterEach(async () => {
  assert.deepEqual(phone.complaints, []);
  await phone.context.close();
});

const heading = (page: Page, name: string) => page.getByRole('heading', { name });
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).click();
const launcher = (page: Page) => page.getByRole('tab', { name: 'Apps' });

/** Waits for a screen and checks its accessibility. */
async function arriveAt(page: Page, name: string) {
  await heading(page, name).waitFor();
  assert.deepEqual(await accessibilityFaults(page), []);
}

/** Puts the app into the background and, so many minutes later, to the front. */
const leaveFor = (page: Page, minutes: number) =>
  page.evaluate((ms) => {
    const now = Date.now;
    window.phone.background();
    Date.now = () => now() + ms;
    window.phone.foreground();
  }, minutes * 60000);

async function typePin(page: Page, pin: string) {
  await page.getByLabel('PIN').pressSequentially(pin);
}

test('a first start leads through every gate, in their order, to the launcher', async () => {
  phone = await stage.openPhone({ isFirstStart: true, locale: 'th-TH' });
  const { page } = phone;

  await arriveAt(page, 'เลือกภาษาของคุณ');
  assert.ok(await page.getByRole('radio', { name: 'ไทย' }).isChecked());
  await page.getByRole('radio', { name: 'English' }).click();
  await heading(page, 'Choose your language').waitFor();
  await press(page, 'Continue');

  await arriveAt(page, 'Kestrava 18+ Only');
  await press(page, 'I confirm and accept');

  await signIn(page, 'rafa');
  await arriveAt(page, 'Set a PIN');
  await typePin(page, '2580');
  await heading(page, 'Confirm your PIN').waitFor();
  await typePin(page, '2580');

  await arriveAt(page, 'Confirm your date of birth');
  await page.getByLabel('Date of birth').fill('1992-02-30');
  await press(page, 'Continue');
  await page.getByText("That date of birth isn't a real date.").waitFor();
  await page.getByLabel('Date of birth').fill('1992-02-29');
  await press(page, 'Continue');
  await launcher(page).waitFor();

  await leaveFor(page, 1);
  assert.ok(await launcher(page).isVisible());
  await leaveFor(page, 3);
  await heading(page, 'Enter your PIN').waitFor();
  await typePin(page, '2580');
  await launcher(page).waitFor();
});

test('whoever is too young reads that the account is closed, and is signed out by the one button', async () => {
  await stage.control('reset');
  phone = await stage.openPhone();
  const { page } = phone;
  await signIn(page, 'rafa');
  await page.getByLabel('Date of birth').fill(`${new Date().getFullYear() - 17}-01-01`);
  await press(page, 'Continue');

  const notice = page.getByRole('alertdialog', { name: 'Account closed' });
  await notice.waitFor();
  await page.evaluate(() => window.phone.back());
  await page.mouse.click(195, 20);
  assert.ok(await notice.isVisible());
  await press(page, 'OK');
  await heading(page, 'Kestrava 18+ Only').waitFor();
});

test('a build below the minimum is stopped, and goes on once the minimum is lowered', async () => {
  phone = await stage.openPhone();
  const { page } = phone;
  await signIn(page, 'marisol');
  await launcher(page).waitFor();

  await stage.control('release', { versionCode: 999, apkUrl: 'https://kestrava.example/new.apk' });
  await leaveFor(page, 1);
  const offer = page.getByText('Update available');
  await offer.waitFor();
  // Neither the launcher's line on the user's safety nor an alarm's own buttons may lie under it.
  const safety = await page.getByRole('button', { name: 'Check in on me' }).boundingBox();
  const banner = await page.getByRole('button', { name: 'Update', exact: true }).boundingBox();
  assert.ok(safety && banner && safety.y + safety.height < banner.y);
  await page.evaluate(() => window.phone.navigate('AlarmTruth'));
  await offer.waitFor({ state: 'detached' });
  await page.evaluate(() => window.phone.back());
  await offer.waitFor();
  await press(page, 'Dismiss');

  await stage.control('release', { minSupportedCode: 999 });
  await leaveFor(page, 1);
  await arriveAt(page, 'Update required');
  await press(page, 'Update now');
  const opened = await page.evaluate(() => window.phone.calls.filter(({ method }) => method === 'openURL'));
  assert.deepEqual(opened.at(-1)?.args, ['https://kestrava.example/new.apk']);

  await stage.control('release', { minSupportedCode: 400 });
  await leaveFor(page, 1);
  await launcher(page).waitFor();
  assert.equal(await page.getByText('Update available').count(), 0);
});
