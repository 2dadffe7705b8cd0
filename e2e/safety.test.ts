import assert from 'node:assert/strict';
import { after, before, beforeEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import { accessibilityFaults, type Phone, type Stage, setStage, signIn } from './harness.ts';

const MINUTE = 60_000;

let stage: Stage;
before(async () => {
  stage = await setStage();
});
after(() => stage.close());
beforeEach(() => stage.control('reset'));

async function signedIn(username: string): Promise<Phone> {
  const phone = await stage.openPhone();
  await signIn(phone.page, username);
  await button(phone.page, 'Check in on me').waitFor();
  return phone;
}

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
const heading = (page: Page, name: string) => page.getByRole('heading', { name });
const open = (page: Page, route: string, params = {}) =>
  page.evaluate(([name, values]) => window.phone.navigate(name, values), [route, params] as const);

async function press(page: Page, name: string, ms: number) {
  const place = await button(page, name).boundingBox();
  assert(place, `no place for "${name}"`);
  await page.mouse.move(place.x + place.width / 2, place.y + place.height / 2);
  await page.mouse.down();
  await page.waitForTimeout(ms);
  await page.mouse.up();
}
const hold = (page: Page, name: string) => press(page, name, 2100);

async function sent(method: string, path: string) {
  const response = await fetch(`${stage.standIn.url}/control/requests`);
  const calls = (await response.json()) as { method: string; path: string }[];
  return calls.filter((call) => call.method === method && call.path === path).length;
}

async function isSound(...phones: Phone[]) {
  for (const { page, complaints } of phones) {
    assert.deepEqual(await accessibilityFaults(page), []);
    assert.deepEqual(complaints, []);
  }
}

test('a newcomer rehearses, finds somebody for her three and starts a check-in', async () => {
  const [owner, colleague] = await Promise.all([signedIn('imani'), signedIn('noor')]);
  const imani = owner.page;
  const noor = colleague.page;

  await button(imani, 'Check in on me').click();
  await imani.getByText('Do the quick walkthrough').waitFor();
  await isSound(owner);
  await button(imani, 'How it works').click();
  await button(imani, 'Next').click();
  await hold(imani, 'Hold');
  await hold(imani, 'Hold the bar');
  await button(imani, 'Directions').click();
  await button(imani, 'Next').click();
  await isSound(owner);
  await button(imani, 'Done').click();

  await imani.getByText('this check-in would reach nobody').waitFor();
  await button(imani, 'Your three').click();
  await imani.getByPlaceholder('Their username').fill('noor');
  // The line breaks before the answer is there: the circle itself tells that the invitation has arrived.
  await stage.control('rules', { path: '/circle/invite', drop: 'answer' });
  await button(imani, 'Invite').click();
  await imani.getByText('Waiting for them to say yes').waitFor();
  await isSound(owner);

  await noor.getByText('@imani wants you in their three').waitFor();
  await isSound(colleague);
  await open(noor, 'CircleInvitation');
  await noor.getByText('asks you to be one of their three').waitFor();
  await isSound(colleague);
  await hold(noor, 'Hold to accept');
  await noor.getByText('No invitations right now.').waitFor();

  assert(await imani.evaluate(() => window.phone.back()));
  await imani.getByText('1 person will be alerted').waitFor();
  await press(imani, 'Hold to start · 60 min', 1900);
  assert.equal(await sent('POST', '/checkin/sessions'), 0);
  await hold(imani, 'Hold to start · 60 min');
  await heading(imani, 'Checking in').waitFor();
  await isSound(owner);
});

test('a check-in runs out, a colleague answers its alarm, and its owner calls it off', async () => {
  const [owner, colleague] = await Promise.all([signedIn('marisol'), signedIn('noor')]);
  const marisol = owner.page;
  const noor = colleague.page;

  await button(marisol, 'Check in on me').click();
  await marisol.getByPlaceholder('Address or postcode').fill('4 Quay Street');
  await hold(marisol, 'Hold to start · 60 min');
  await heading(marisol, 'Checking in').waitFor();
  await stage.control('clock', { offsetMs: 56 * MINUTE });
  await heading(marisol, 'Time is nearly up').waitFor();
  await marisol.getByText('2 of your three can be reached').waitFor();
  await isSound(owner);

  await stage.control('clock', { offsetMs: 61 * MINUTE });
  await heading(noor, 'Marisol').waitFor();
  await noor.getByText('4 Quay Street').waitFor();
  await button(noor, 'Show the 999 card').click();
  await noor.getByText('They cannot speak English. Send police.').waitFor();
  await noor.getByText('4 Quay Street').last().waitFor();
  await isSound(colleague);
  assert(await noor.evaluate(() => window.phone.back()));
  await button(noor, "I'm going").click();
  await isSound(colleague);

  await open(marisol, 'Launcher');
  await button(marisol, 'Your alarm is active.').click();
  await marisol.getByText('On the way').waitFor();
  await isSound(owner);
  await owner.context.setOffline(true);
  await hold(marisol, "Hold to cancel · I'm safe");
  await marisol.getByText('The alarm is still active.').waitFor();
  await owner.context.setOffline(false);
  await hold(marisol, "Hold to cancel · I'm safe");
  await noor.getByText('They have said they are safe.').waitFor();
  await button(marisol, 'Check in on me').waitFor();
});

test('an alarm goes out once, and its page opens wherever the user is by then', async () => {
  const owner = await signedIn('theo');
  const theo = owner.page;
  await open(theo, 'AlarmPress');
  await press(theo, 'Hold', 1900);
  assert.equal(await sent('POST', '/alarms'), 0);

  await stage.control('rules', { method: 'POST', path: '/alarms', delayMs: 3500, times: 1 });
  await hold(theo, 'Hold');
  await isSound(owner);
  await press(theo, 'Hold', 2100);
  await button(theo, 'Cancel').click();
  await theo.getByRole('tab', { name: 'Apps' }).waitFor();
  await heading(theo, 'Alert sent').waitFor();
  assert.equal(await sent('POST', '/alarms'), 1);
  assert(await theo.evaluate(() => window.phone.back()));
  await button(theo, 'Your alarm is active.').waitFor();
  assert.deepEqual(owner.complaints, []);
});

test('the countdown can be stopped, and gives way to the 999 card where nobody is signed in', async () => {
  const owner = await signedIn('theo');
  await open(owner.page, 'AlarmCountdown');
  await owner.page.getByText('2', { exact: true }).waitFor();
  await isSound(owner);
  await button(owner.page, 'Cancel').click();
  await owner.page.waitForTimeout(2500);
  assert.equal(await sent('POST', '/alarms'), 0);
  await open(owner.page, 'AlarmCountdown');
  await heading(owner.page, 'Alert sent').waitFor();

  const stranger = await stage.openPhone();
  await stranger.page.getByRole('button').first().waitFor();
  await open(stranger.page, 'AlarmCountdown');
  await button(stranger.page, 'Call 999 now').click();
  const calls = await stranger.page.evaluate(() => window.phone.calls.filter(({ module }) => module === 'Linking'));
  assert.deepEqual(calls, [{ module: 'Linking', method: 'openURL', args: ['tel:999'] }]);
  await isSound(stranger);
});

test('without a connection no page says that all is well, and an alarm can be raised again', async () => {
  const owner = await signedIn('marisol');
  const marisol = owner.page;
  await owner.context.setOffline(true);
  for (const [route, claim] of [
    ['YourThree', 'You have not chosen anyone yet.'],
    ['CircleInvitation', 'No invitations right now.'],
    ['Nudge', 'will reach no one'],
    ['CheckinArmed', 'Time is up'],
    ['AlarmAlert', 'This alert is no longer active.'],
    ['AlarmTruth', 'No alarm is active.'],
  ] as const) {
    await open(marisol, route, { alarmId: 'unknown' });
    await marisol.getByRole('alert').filter({ hasText: 'Could not check your status' }).last().waitFor();
    assert.equal(await marisol.getByText(claim).filter({ visible: true }).count(), 0, claim);
  }
  await isSound(owner);

  await open(marisol, 'AlarmPress');
  await hold(marisol, 'Hold');
  await marisol.getByText('Could not check your status').last().waitFor();
  await button(marisol, 'Show the 999 card').waitFor();
  await owner.context.setOffline(false);
  await button(marisol, 'Try again').click();
  await marisol.getByText('Your alarm reached no one.').waitFor();
  await button(marisol, 'Show the 999 card').waitFor();
  await isSound(owner);
  await stage.control('rules', { method: 'POST', path: '/alarms', drop: 'answer' });
  await hold(marisol, 'Hold to raise the alarm');
  await heading(marisol, 'Alert sent').waitFor();
  await hold(marisol, "Hold to cancel · I'm safe");
  await button(marisol, 'Check in on me').waitFor();
});
