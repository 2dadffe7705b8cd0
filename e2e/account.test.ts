import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import {
  assertAccessible,
  button,
  enterPin,
  everythingKept,
  field,
  heading,
  loseAnswers,
  openRoute,
  pressBack,
  setTestStage,
  tab,
} from './harness.ts';

const stage = setTestStage();

/** Waits until the sign-out is complete, and returns which of these texts are still stored. */
async function tracesOf(page: Page, traces: RegExp) {
  // This button shows that the app is back at its start, but the storage may be emptied a little
  // later, hence the repeated look below.
  await button(page, 'I confirm and accept').waitFor();
  // Looks again up to 20 times, 250 ms apart, so about 5 seconds at most, and stops as soon as
  // nothing matches. The pattern must not have the g flag, with which test() would go on from its
  // last match.
  for (let tries = 0; tries < 20 && traces.test(await everythingKept(page)); tries += 1) await page.waitForTimeout(250);
  // Null when nothing is left. Otherwise the failed assertion shows the trace with the text around
  // it, which tells where it was stored.
  return (await everythingKept(page)).match(traces);
}

test('a person changes her name, photo, password and language', async () => {
  const { page } = await stage.openPhoneOf('marisol');
  await tab(page, 'Account').click();
  await page.getByText('Verified professional').waitFor();
  await assertAccessible(page);

  await button(page, 'Account details').click();
  const name = field(page, 'Display name');
  await page.getByText('12 April 1991').waitFor();
  // The space at the end is meant: the field must hold the trimmed name once it is saved.
  await name.fill('Mari ');
  await button(page, 'Save changes').click();
  // The button goes away when the save is done. Reading the field before that would still find the
  // typed text.
  await button(page, 'Save changes').waitFor({ state: 'detached' });
  assert.equal(await name.inputValue(), 'Mari');
  await assertAccessible(page);
  await button(page, 'Back').click();
  // Without exact, the old name Marisol would match as well, since it contains Mari.
  await page.getByText('Mari', { exact: true }).waitFor();

  await button(page, /^Username/).click();
  const username = field(page, 'New username');
  // The capital letter must not get past the check, as theo is a demo person already.
  await username.fill('Theo');
  await page.getByText('That username is already taken').waitFor();
  assert(await button(page, 'Save username').isDisabled());
  // The hyphen at the end is dropped, so the name that is offered is mari_sol.
  await username.fill('mari_sol-');
  await page.getByText('@mari_sol is available').waitFor();
  await assertAccessible(page);
  await button(page, 'Save username').click();
  await page.getByText('Can only be changed by contacting support.').waitFor();

  await button(page, 'Your picture').click();
  // The wait has to begin before the click that opens the chooser, or the event could pass unseen.
  // It is awaited only after the click.
  const chooser = page.waitForEvent('filechooser');
  await button(page, 'Choose from your photos').click();
  await (await chooser).setFiles('src/assets/images/avatar-queen.png');
  // It is enough that the picture is in the page; it need not be visible.
  await page.locator('img[src*="/users/photos/"]').first().waitFor({ state: 'attached' });
  await button(page, 'Your picture').click();
  await button(page, 'Remove photo').waitFor();
  await assertAccessible(page);
  assert(await pressBack(page));
  // The back end knows her by the username that she chose above, so this step depends on that one.
  await stage.control('photo', { username: 'mari_sol', status: 'approved' });

  await button(page, 'Password, app lock and devices').click();
  await button(page, 'Change password').click();
  // Fills the visible fields from the top: the current password, the new one, and the new one
  // again. Each fill replaces what was there, so a second attempt needs no clearing.
  const fill = async (...entries: string[]) => {
    for (const [index, entry] of entries.entries()) {
      await page.locator('input[placeholder]:visible').nth(index).fill(entry);
    }
    await button(page, 'Save new password').click();
  };
  await fill('wrong', 'a-new-password', 'a-new-password');
  await page.getByText('Your current password is not right.').waitFor();
  await fill('kestrava-demo', 'a-new-password', 'a-new-password');
  await page.getByText('Password updated.').waitFor();
  await button(page, 'Back').click();
  await button(page, 'Back').click();

  await button(page, 'Appearance and more').click();
  await page.getByRole('radio', { name: 'Thai' }).click();
  // The heading changes without a reload, and the radio buttons can still be found by their names
  // to switch back.
  await heading(page, 'การตั้งค่าแอป').waitFor();
  await page.getByRole('radio', { name: 'English' }).click();
  await heading(page, 'Preferences').waitFor();
});

test('an answer that comes late takes a person out of nothing that she is typing', async () => {
  const { page } = await stage.openPhoneOf('marisol');
  await tab(page, 'Account').click();
  await button(page, /^Username/).click();
  await field(page, 'New username').fill('mari_luz');
  await page.getByText('@mari_luz is available').waitFor();
  // Holds back one answer for 3 seconds, long enough for her to leave the page and type in another
  // form before it comes.
  await stage.control('rules', { path: '/users/me/username', delayMs: 3000, times: 1 });
  const saved = page.waitForResponse('**/users/me/username');
  await button(page, 'Save username').click();
  await button(page, 'Back').click();
  await button(page, 'Account details').click();
  const name = field(page, 'Display name');
  await name.fill('Mari Luz');
  await saved;
  // Gives the app time to act on the late answer; checking at once could pass before any harm was
  // done.
  await page.waitForTimeout(500);
  assert.equal(await name.inputValue(), 'Mari Luz');
});

test('a change whose answer got lost is shown as made', async () => {
  const { page } = await stage.openPhoneOf('marisol');
  await tab(page, 'Account').click();
  await loseAnswers(page, '/users/me/name');
  await loseAnswers(page, '/users/me/username');
  await button(page, 'Account details').click();
  await field(page, 'Display name').fill('Mari Luz');
  await button(page, 'Save changes').click();
  await button(page, 'Save changes').waitFor({ state: 'detached' });
  // count() does not wait, so this means something only after the button has gone and the save is
  // over.
  assert.equal(await page.getByText('Could not reach').count(), 0);
  await button(page, 'Back').click();
  await page.getByText('Mari Luz', { exact: true }).waitFor();

  await button(page, /^Username/).click();
  await field(page, 'New username').fill('mari_luz');
  await page.getByText('@mari_luz is available').waitFor();
  await button(page, 'Save username').click();
  await page.getByText('Can only be changed by contacting support.').waitFor();
});

test('an old phone that was signed out from the new one is refused at its next call', async () => {
  // The order matters: the first phone is the one to be signed out, and the second one does it.
  const old = await stage.openPhoneOf('theo');
  const { page } = await stage.openPhoneOf('theo');
  await openRoute(page, 'Devices');
  await page.getByText('This phone').waitFor();
  await assertAccessible(page);
  await button(page, 'Sign out everywhere else?').click();
  await button(page, 'Sign out all others').click();
  await page.getByRole('alertdialog', { name: 'Done' }).getByText('Signed out 2 other devices.').waitFor();
  await button(page, 'OK').click();
  await button(page, 'Sign out everywhere else?').waitFor({ state: 'detached' });

  // Any call will do; the launcher may have made one by itself already.
  await openRoute(old.page, 'Account');
  // The old phone must leave the session and also drop his name, address, tokens and picture from
  // its storage.
  assert.equal(await tracesOf(old.page, /.{0,80}(Theo|theo@|caveo_session|caveo_refresh|kst_my_avatar).{0,80}/), null);
});

test('the feed tells of an alarm, keeps it when a load fails, and quiet hours are set', async () => {
  const { page } = await stage.openPhoneOf('noor');
  stage.standIn.world.push('u-noor', { type: 'alarm', alarm_id: 'none' });
  // The alarm's own page opens by itself.
  await tab(page, 'Apps').waitFor({ state: 'detached' });
  await openRoute(page, 'Notifications');
  const alarm = page.getByText('Somebody who trusts you needs help.');
  await alarm.waitFor();
  await assertAccessible(page);

  // Makes just one load of the feed fail. It is set while the feed is already shown, so it strikes
  // on the way back from the settings.
  await stage.control('rules', { path: '/notifications/feed', status: 503, times: 1 });
  await button(page, 'Notification settings').click();
  await page.getByRole('switch', { name: 'Hold non-urgent alerts' }).click();
  await button(page, /^From/).click();
  await page.getByRole('radio', { name: '23:00' }).click();
  await button(page, 'From 23:00').waitFor();
  await assertAccessible(page);
  // Read from the back end, as the button's text shows only what the phone believes.
  assert.equal(stage.standIn.world.notices.of('u-noor').preferences.quiet_start, '23:00');

  await button(page, 'Back').click();
  await button(page, 'Try again').waitFor();
  // The failed load offers another try, and yet the alarm from the earlier load stays in the list.
  await alarm.waitFor();
  await button(page, 'Clear all').click();
  await alarm.waitFor({ state: 'detached' });
  // The failure was good for one call, so this load succeeds and may report an empty feed.
  await button(page, 'Try again').click();
  await page.getByText('Nothing yet. When something needs you, it lands here.').waitFor();
});

test('nothing of a person is left on her phone once she has deleted her account', async () => {
  const { page } = await stage.openPhoneOf('marisol');
  await tab(page, 'Dar Ozor').click();
  await tab(page, 'Messages').click();
  await tab(page, 'Account').click();
  await button(page, 'Password, app lock and devices').click();
  await button(page, 'Set a PIN').click();
  for (const step of ['Set a PIN', 'Confirm your PIN']) await enterPin(page, step);
  await button(page, 'Change PIN').waitFor();
  await button(page, 'Back').click();
  const before = await everythingKept(page);
  // Shows that these traces are stored beforehand; otherwise finding none at the end would prove
  // nothing.
  for (const trace of ['Marisol', 'caveo_pin_u-marisol', 'caveo_session']) assert(before.includes(trace), trace);

  await button(page, 'Delete my account').click();
  // The answer gets lost: the account has gone all the same.
  await loseAnswers(page, '/users/me', { method: 'DELETE' });
  await button(page, 'Delete account').click();
  await tab(page, 'Account').waitFor({ state: 'detached' });
  // Case does not count here, so the pattern finds the displayed name Marisol as well as the id
  // u-marisol.
  const traces = /.{0,80}(marisol|caveo_pin|caveo_session|caveo_refresh|"tc:|kst_my_avatar).{0,80}/i;
  assert.equal(await tracesOf(page, traces), null);
});

test('the shop knows who came in, and the back button walks its pages while it is in front', async () => {
  await stage.control('apps', { app_key: 'shop', state: 'live' });
  const { page } = await stage.openPhoneOf('imani');
  await button(page, /^Vendry by Kestrava/).click();
  const shop = page.frameLocator('iframe');
  await shop.getByText('Signed in as Imani').waitFor();
  await page.getByText('Loading your store').waitFor({ state: 'detached' });
  await shop.getByRole('link', { name: 'Door wedge' }).click();
  await heading(shop, 'Door wedge').waitFor();
  await page.waitForTimeout(300);
  // Above the shop, the button belongs to the page in front.
  await openRoute(page, 'Devices');
  await page.getByText('This phone').waitFor();
  // Back is pressed three times in this test. The first closes Devices and leaves the shop on its
  // product, the second goes back within the shop, and the third, on the shop's first page,
  // returns to the launcher.
  assert(await pressBack(page));
  await page.getByText('This phone').waitFor({ state: 'detached' });
  await heading(shop, 'Door wedge').waitFor();
  assert(await pressBack(page));
  await heading(shop, 'Everything for work').waitFor();
  await page.waitForTimeout(300);
  assert(await pressBack(page));
  await tab(page, 'Apps').waitFor();
});

const ROUTES = [
  'Account',
  'Security',
  'ChangePassword',
  'LegalSupport',
  'AccountComingSoon',
  'AboutKestrava',
  'FollowKestrava',
  'Playroom',
  'Notifications',
  'NotificationSettings',
  'Devices',
  'Arrangements',
  'Creator',
  'Shop',
  'Pricing',
  'Preferences',
];

test('every page of the account stands on a narrow phone, with nothing in the way of a screen reader', async () => {
  // These apps are switched on before the phone opens, since their pages are among the routes.
  for (const app_key of ['shop', 'arrangements', 'creator']) await stage.control('apps', { app_key, state: 'live' });
  const { page } = await stage.openPhoneOf('marisol', { width: 320, mode: 'light' });
  for (const route of ROUTES) {
    // The function runs in the browser and cannot see the loop's variable, so the route goes in as
    // an argument.
    await page.evaluate((name) => window.phone.navigate(name), route);
    const accept = button(page, 'I understand');
    // These two show a notice first, and the page behind it is the one to be checked.
    if (route === 'Arrangements' || route === 'Creator') await accept.click();
    await page.waitForTimeout(400);
    await assertAccessible(page, route);
    // Content wider than the window would make the page scroll sideways: at a width of 320, a
    // scrollWidth of 331 fails.
    assert(await page.evaluate(() => document.documentElement.scrollWidth <= innerWidth), `${route} is too wide`);
  }
});
