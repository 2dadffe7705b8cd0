import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import {
  assertAccessible,
  button,
  enterPin,
  heading,
  loseAnswers,
  openRoute,
  type Phone,
  type PhoneOptions,
  passFirstStart,
  pressBack,
  setTestStage,
  tab,
} from './harness.ts';

const MINUTE = 60_000;

const stage = setTestStage();

/** A low and narrow phone. */
const LOW = { width: 360, height: 640 };

async function signedIn(username: string, options?: PhoneOptions): Promise<Phone> {
  const phone = await stage.openPhoneOf(username, options);
  await button(phone.page, 'Check in on me').waitFor();
  // From here on the page's own clock can be put forward.
  await phone.page.clock.install();
  return phone;
}

const push = (username: string, data: object) => stage.control('push', { username, data });

/** Keeps a finger on something for so long; `halfway` something else happens. */
async function press(page: Page, target: ReturnType<typeof button>, ms: number, halfway?: () => Promise<unknown>) {
  const place = await target.boundingBox();
  assert(place, `no place for ${target}`);
  await page.mouse.move(place.x + place.width / 2, place.y + place.height / 2);
  await page.mouse.down();
  await page.clock.runFor(ms / 2);
  await halfway?.();
  await page.clock.runFor(ms / 2);
  await page.mouse.up();
}
async function hold(page: Page, name: string | RegExp) {
  // What has come by itself takes no finger for a second.
  await button(page, name).hover({ trial: true });
  await press(page, button(page, name), 2100);
}
const bar = (page: Page) => tab(page, 'Shout');

/** In the window, and well above the place of the tab bar. */
async function isInSight(target: ReturnType<typeof button>) {
  const place = await target.boundingBox();
  const height = target.page().viewportSize()?.height ?? 0;
  assert(place && place.y >= 0 && place.y + place.height <= height - 118, `${target} at ${JSON.stringify(place)}`);
}

async function areAccessible(...phones: Phone[]) {
  for (const { page } of phones) await assertAccessible(page);
}

test('from a circle of nobody to an alarm that a colleague answers', async () => {
  const [owner, colleague] = await Promise.all([signedIn('imani'), signedIn('noor')]);
  const imani = owner.page;
  const noor = colleague.page;
  await openRoute(noor, 'YourThree');

  await button(imani, 'Check in on me').click();
  await imani.getByText('Do the quick walkthrough').waitFor();
  await button(imani, 'How it works').click();
  await button(imani, 'Next').click();
  await hold(imani, 'Hold');
  await hold(imani, 'Hold the bar');
  await button(imani, 'Directions').click();
  await button(imani, 'Next').click();
  await areAccessible(owner);
  await button(imani, 'Done').click();

  await imani.getByText('this check-in would reach nobody').waitFor();
  await button(imani, 'Your three').click();
  await imani.getByPlaceholder('Their username').fill('noor');
  // The line breaks before the answer is there: the circle itself tells that the invitation has arrived.
  await loseAnswers(imani, '/circle/invite');
  await button(imani, 'Invite').click();
  await imani.getByText('Waiting for them to say yes').waitFor();

  await noor.getByText('@imani wants you in their three').waitFor();
  await areAccessible(owner, colleague);
  // The push itself leads to the same page a moment after it has told the page.
  await noor.waitForTimeout(400);
  await openRoute(noor, 'CircleInvitation');
  await noor.getByText('asks you to be one of their three').waitFor();
  await areAccessible(colleague);
  await hold(noor, 'Hold to accept');
  await noor.getByText('No invitations right now.').waitFor();
  // No push tells Imani: the page asks again by itself.
  await imani.clock.runFor(15_000);
  await imani.getByText('✓ In your three').waitFor();

  assert(await pressBack(imani));
  await imani.getByText('1 person will be alerted').waitFor();
  await imani.getByPlaceholder('Address or postcode').fill('4 Quay Street');
  await areAccessible(owner);
  await hold(imani, 'Hold to start · 60 min');
  await heading(imani, 'Checking in').waitFor();
  await areAccessible(owner);

  await button(imani, 'Back to Kestrava').click();
  await button(imani, '60 min · Noor').waitFor();
  await press(imani, bar(imani), 2100);
  await heading(noor, 'Imani').waitFor();
  await noor.getByText('4 Quay Street').waitFor();
  await button(noor, "I'm going").click();
  await imani.getByText('On the way').waitFor();
  await areAccessible(owner, colleague);
  await hold(imani, "Hold to cancel · I'm safe");
  await noor.getByText('They have said they are safe.').waitFor();
  await button(imani, '60 min · Noor').waitFor();
  assert.equal(await stage.countCalls('POST', '/alarms'), 1);
});

test('a check-in runs out, and its alarm ends when two colleagues say that she is safe', async () => {
  const [owner, ...colleagues] = await Promise.all([signedIn('marisol'), signedIn('noor'), signedIn('theo')]);
  const marisol = owner.page;
  const [noor, theo] = colleagues.map(({ page }) => page) as [Page, Page];

  await button(marisol, 'Check in on me').click();
  await marisol.getByPlaceholder('Address or postcode').fill('4 Quay Street');
  await press(marisol, button(marisol, 'Hold to start · 60 min'), 1200);
  assert.equal(await stage.countCalls('POST', '/checkin/sessions'), 0);
  await hold(marisol, 'Hold to start · 60 min');
  await heading(marisol, 'Checking in').waitFor();
  await owner.context.setOffline(true);
  await hold(marisol, "Hold · I'm safe");
  await marisol.getByText('You are still checked in.').waitFor();
  await marisol.getByText('4 Quay Street').waitFor();
  await owner.context.setOffline(false);

  await stage.control('clock', { offsetMs: 56 * MINUTE });
  await heading(marisol, 'Time is nearly up').waitFor();
  await marisol.getByText('2 of your three can be reached').waitFor();
  // Its notification would still speak of the old end after she has added time.
  const nudgeCalls = await marisol.evaluate(() =>
    window.phone.calls.map(({ method }) => method).filter((method) => method.endsWith('Nudge')),
  );
  assert.deepEqual(nudgeCalls.slice(-2), ['showNudge', 'hideNudge']);

  await stage.control('clock', { offsetMs: 61 * MINUTE });
  await Promise.all([noor, theo].map((page) => page.getByText('4 Quay Street').waitFor()));
  await button(noor, 'Show the 999 card').click();
  await noor.getByText('They cannot speak English. Send police.').waitFor();
  await noor.getByText('4 Quay Street').last().waitFor();
  await areAccessible(owner, ...colleagues);

  // Somebody else needs Noor while she reads the address to the police: that waits until she has left the card.
  await openRoute(theo, 'AlarmPress');
  await hold(theo, /Hold$/);
  await heading(theo, 'Alert sent').waitFor();
  await noor.clock.runFor(1000);
  await noor.getByText('They cannot speak English. Send police.').waitFor();
  for (const phone of [noor, theo]) assert(await pressBack(phone));
  await heading(noor, 'Theo').waitFor();
  assert(await pressBack(noor));

  await openRoute(marisol, 'Launcher');
  await button(marisol, 'Your alarm is active.').click();
  await hold(noor, 'Hold · she is safe');
  await bar(noor).waitFor();
  await marisol.getByText('Says you are safe').waitFor();
  await theo.getByText('It takes two to stand the alarm down.').waitFor();
  await hold(theo, 'Hold · she is safe');
  await heading(marisol, 'Stood down').waitFor();
  await areAccessible(owner, ...colleagues);
});

test('holding the bar’s place again and again ends, clears and leaves nothing', async () => {
  const [owner, colleague] = await Promise.all([signedIn('marisol', LOW), signedIn('noor', LOW)]);
  const marisol = owner.page;
  const noor = colleague.page;
  const place = await bar(marisol).boundingBox();
  assert(place);
  const holdPlace = async (page: Page) => {
    await page.mouse.move(place.x + place.width / 2, place.y + place.height / 2);
    await page.mouse.down();
    await page.clock.runFor(2100);
    await page.mouse.up();
    await page.waitForTimeout(300);
    await page.clock.runFor(500);
  };
  const alarmIsOut = async (earlierAlarms: number) => {
    await heading(marisol, 'Alert sent').waitFor();
    await isInSight(button(marisol, "Hold to cancel · I'm safe"));
    assert.equal(await stage.countCalls('POST', '/alarms/*/stand-down'), earlierAlarms);
  };

  for (let times = 0; times < 4; times += 1) await holdPlace(marisol);
  await alarmIsOut(0);
  await heading(noor, 'Marisol').waitFor();
  await isInSight(button(noor, 'Hold · she is safe'));
  // She may be in danger, too, and have wanted to hold the bar.
  for (let times = 0; times < 4; times += 1) await holdPlace(noor);
  assert.equal(await stage.countCalls('POST', '/alarms/*/respond'), 0);
  await heading(noor, 'Alert sent').waitFor();
  await hold(noor, "Hold to cancel · I'm safe");
  await bar(noor).waitFor();
  await hold(marisol, "Hold to cancel · I'm safe");
  // Noor's alarm has waited for that.
  await marisol.getByText('They have said they are safe.').waitFor();
  assert(await pressBack(marisol));
  await bar(marisol).waitFor();

  // After a failure every hold raises the alarm again.
  await stage.control('rules', { method: 'POST', path: '/alarms', drop: true, times: 2 });
  for (let times = 0; times < 4; times += 1) {
    await holdPlace(marisol);
    await marisol.clock.runFor(1500);
  }
  await alarmIsOut(2);
  await hold(marisol, "Hold to cancel · I'm safe");
  await bar(marisol).waitFor();
  // The page of an alarm that is over has no button there, and raises the next one all the same.
  await openRoute(marisol, 'AlarmTruth');
  await marisol.getByText('No alarm is active.').waitFor();
  for (let times = 0; times < 4; times += 1) await holdPlace(marisol);
  await alarmIsOut(3);
  await hold(marisol, "Hold to cancel · I'm safe");

  await button(marisol, 'Check in on me').click();
  await hold(marisol, 'Hold to start · 60 min');
  await heading(marisol, 'Checking in').waitFor();
  await isInSight(button(marisol, "Hold · I'm safe"));
  await stage.control('clock', { offsetMs: 56 * MINUTE });
  await heading(marisol, 'Time is nearly up').waitFor();
  await isInSight(button(marisol, "Hold · I'm safe"));
  for (let times = 0; times < 4; times += 1) await holdPlace(marisol);
  await heading(marisol, 'Alert sent').waitFor();
  await hold(marisol, "Hold to cancel · I'm safe");
  await bar(marisol).waitFor();
  await openRoute(marisol, 'CheckinArmed');
  await heading(marisol, 'Checking in').waitFor();
  for (let times = 0; times < 4; times += 1) await holdPlace(marisol);
  await heading(marisol, 'Alert sent').waitFor();
  assert.equal(await stage.countCalls('POST', '/checkin/sessions/*/safe'), 0);
});

test('an alarm goes out once, and its page opens wherever the user is by then', async () => {
  const owner = await signedIn('theo');
  const theo = owner.page;
  // On the page that follows, "Hold to cancel" ends the alarm.
  const raise = button(theo, /Hold$/);
  // The page's clock also runs by itself, and a busy machine takes its time over each step.
  await press(theo, bar(theo), 1200);
  // Given up, the hold is a press on its tab.
  await openRoute(theo, 'Launcher');
  await openRoute(theo, 'AlarmPress');
  await press(theo, raise, 1200);
  await areAccessible(owner);
  assert.equal(await stage.countCalls('POST', '/alarms'), 0);

  await stage.control('rules', { method: 'POST', path: '/alarms', delayMs: 8000, times: 1 });
  await press(theo, raise, 2100);
  await heading(theo, 'Raising the alarm').waitFor();
  await press(theo, raise, 2100);
  await button(theo, 'Cancel').click();
  await bar(theo).waitFor();
  await heading(theo, 'Alert sent').waitFor();
  assert.equal(await stage.countCalls('POST', '/alarms'), 1);
  assert(await pressBack(theo));
  await button(theo, 'Your alarm is active.').waitFor();
});

test('a hold of the bar outlasts a push, and the lock that a renewed session brings waits for its alarm', async () => {
  const owner = await stage.openPhone({ isFirstStart: true });
  const { page } = owner;
  await passFirstStart(page, 'marisol');

  await button(page, 'Check in on me').waitFor();
  await page.clock.install();
  await page.clock.fastForward(60_000);
  await stage.control('expire-tokens', { username: 'marisol' });
  await press(page, bar(page), 2100, async () => {
    await push('marisol', { type: 'alarm', alarm_id: 'long-gone' });
    await page.waitForTimeout(500);
  });
  await heading(page, 'Alert sent').waitFor();
  assert(await pressBack(page));
  await page.getByText('This alert is no longer active.').waitFor();
  assert(await pressBack(page));
  await enterPin(page, 'Enter your PIN');
  await bar(page).waitFor();

  await page.clock.fastForward(60_000);
  await openRoute(page, 'AlarmCountdown');
  await page.getByText('3', { exact: true }).waitFor();
  await stage.control('expire-tokens', { username: 'marisol' });
  await openRoute(page, 'YourThree');
  await heading(page, 'Alert sent').waitFor();
  assert(await pressBack(page));
  await enterPin(page, 'Enter your PIN');
});

test('only the user stops a countdown, and without a session it gives way to the 999 card', async () => {
  const owner = await signedIn('theo');
  const theo = owner.page;
  await openRoute(theo, 'AlarmCountdown');
  await theo.getByText('2', { exact: true }).waitFor();
  await areAccessible(owner);
  await button(theo, 'Cancel').click();
  await theo.clock.runFor(2500);
  assert.equal(await stage.countCalls('POST', '/alarms'), 0);

  // A push leads back to a page below the countdown, and so takes it away.
  await openRoute(theo, 'AlarmAlert', { alarmId: 'long-gone' });
  await theo.getByText('This alert is no longer active.').waitFor();
  await openRoute(theo, 'AlarmCountdown');
  await push('theo', { type: 'alarm', alarm_id: 'long-gone' });
  await heading(theo, 'Alert sent').waitFor();
  assert.equal(await stage.countCalls('POST', '/alarms'), 1);
  // A phone that is put away stops every timer of the app.
  await openRoute(theo, 'AlarmCountdown');
  await theo.getByText('3', { exact: true }).waitFor();
  await theo.evaluate(() => window.phone.background());
  await theo.waitForTimeout(500);
  assert.equal(await stage.countCalls('POST', '/alarms'), 2);

  const stranger = await stage.openPhone();
  await stranger.page.getByRole('button').first().waitFor();
  await openRoute(stranger.page, 'AlarmCountdown');
  await button(stranger.page, 'Call 999 now').click();
  const calls = await stranger.page.evaluate(() => window.phone.calls.filter(({ module }) => module === 'Linking'));
  assert.deepEqual(calls, [{ module: 'Linking', method: 'openURL', args: ['tel:999'] }]);
  await areAccessible(stranger);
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
    await openRoute(marisol, route, { alarmId: 'unknown' });
    await marisol.getByText('Check your connection.').last().waitFor();
    assert.equal(await marisol.getByText(claim).filter({ visible: true }).count(), 0, claim);
  }
  await openRoute(marisol, 'Launcher');
  await button(marisol, 'Could not check your status').waitFor();
  await areAccessible(owner);

  await openRoute(marisol, 'AlarmPress');
  await hold(marisol, /Hold$/);
  // The launcher's line beneath says the same.
  const failure = marisol.getByText('Your alarm reached no one.').last();
  await failure.waitFor();
  await button(marisol, 'Show the 999 card').waitFor();
  await owner.context.setOffline(false);
  await areAccessible(owner);
  // It is not forgotten when the user goes elsewhere, nor over a restart.
  await openRoute(marisol, 'Launcher');
  await button(marisol, 'Your alarm reached no one.').click();
  await failure.waitFor();
  await marisol.reload();
  await button(marisol, 'Your alarm reached no one.').click();
  await marisol.clock.install();
  // The alarm goes out, and only the answer gets lost: the page finds that out by itself.
  await loseAnswers(marisol, '/alarms', { method: 'POST' });
  await hold(marisol, 'Hold to raise the alarm');
  await marisol.clock.runFor(10_000);
  await heading(marisol, 'Alert sent').waitFor();
  await owner.context.setOffline(true);
  await hold(marisol, "Hold to cancel · I'm safe");
  await marisol.getByText('The alarm is still active.').waitFor();
  await owner.context.setOffline(false);
  await hold(marisol, "Hold to cancel · I'm safe");
  await button(marisol, 'Check in on me').waitFor();

  // Who is in her three is one question, her number another; one that was never read cannot be saved over.
  await stage.control('rules', { path: '/circle/call-number', status: 500, times: 1 });
  await openRoute(marisol, 'YourThree');
  await marisol.getByText('In your three').first().waitFor();
  assert(await button(marisol, 'Save').isDisabled());
  await button(marisol, 'Try again').click();
  await button(marisol, 'Save').and(marisol.locator(':enabled')).waitFor();
});

test("a gateway's 404 ends no alarm, marks nobody safe and signs nobody out", async () => {
  const [owner, colleague] = await Promise.all([signedIn('marisol'), signedIn('noor')]);
  const marisol = owner.page;
  const noor = colleague.page;
  await press(marisol, bar(marisol), 2100);
  await heading(noor, 'Marisol').waitFor();
  await stage.control('rules', { path: '*', status: 404, body: { error: { code: 404, message: 'Not Found' } } });

  await noor.clock.runFor(20_000);
  await noor.getByText('Check your connection.').waitFor();
  await hold(noor, 'Hold · she is safe');
  await noor.getByText('Could not mark her safe. Try again.').waitFor();
  await noor.getByText('needs help', { exact: true }).waitFor();
  await hold(marisol, "Hold to cancel · I'm safe");
  await marisol.getByText('The alarm is still active.').waitFor();

  // The back end asks for a new token, and the gateway answers in its place.
  const expired = { error: { code: 'TOKEN_EXPIRED', message: 'Please renew your token.' } };
  await marisol.route('**/alarms/**', (route) =>
    route.fulfill({ status: 401, headers: { 'access-control-allow-origin': '*' }, json: expired }),
  );
  const renewal = marisol.waitForResponse('**/auth/refresh');
  await hold(marisol, "Hold to cancel · I'm safe");
  assert.equal((await renewal).status(), 404);
  await marisol.getByText('The alarm is still active.').waitFor();

  await marisol.unrouteAll();
  await fetch(`${stage.standIn.url}/control/rules`, { method: 'DELETE' });
  await hold(marisol, "Hold to cancel · I'm safe");
  await button(marisol, 'Check in on me').waitFor();
});

/** Texts that end in dots, or run out of the window. */
const cutTexts = (page: Page) =>
  page.getByText(/./).evaluateAll((elements) =>
    elements
      .filter((element) => {
        const { left, right, width } = element.getBoundingClientRect();
        const isCut = getComputedStyle(element).overflow !== 'visible' && element.scrollWidth > element.clientWidth + 1;
        return width > 0 && (isCut || left < -1 || right > innerWidth + 1);
      })
      .map(({ textContent }) => textContent),
  );

test('an alert covers no alarm and lets the bar be held; the own alarm comes before a colleague’s', async () => {
  const [one, other] = await Promise.all([signedIn('marisol'), signedIn('noor')]);
  const marisol = one.page;
  const noor = other.page;
  await button(noor, /^Vendry/).click();
  const alert = noor.getByRole('alertdialog', { name: 'Vendry is under maintenance' });
  await alert.waitFor();
  await press(marisol, bar(marisol), 2100);
  await heading(noor, 'Marisol').waitFor();
  await alert.waitFor({ state: 'hidden' });

  assert(await pressBack(noor));
  await alert.waitFor();
  const place = await noor.getByRole('tablist', { includeHidden: true }).boundingBox();
  assert(place);
  await noor.mouse.move(place.x + 20, place.y + 20);
  await noor.mouse.down();
  await noor.clock.runFor(2100);
  await noor.mouse.up();
  await heading(noor, 'Alert sent').waitFor();

  // Marisol is in danger herself: her phone makes no sound for Noor, whose alarm opens after that.
  const hasRung = () =>
    marisol.evaluate(() => window.phone.calls.some(({ module, method }) => `${module}.${method}` === 'Push.show'));
  await marisol.waitForTimeout(500);
  await marisol.clock.runFor(1000);
  assert(!(await hasRung()));
  await areAccessible(one, other);
  await hold(marisol, "Hold to cancel · I'm safe");
  await heading(marisol, 'Noor').waitFor();
});

test('on a narrow phone every text has its room, whatever the language', async () => {
  const first = await signedIn('marisol');
  await openRoute(first.page, 'CheckinLog');
  await first.page.getByText('2 people will be alerted').waitFor();
  await hold(first.page, 'Hold to start · 60 min');
  await heading(first.page, 'Checking in').waitFor();

  await Promise.all(
    ['en-GB', 'pt-PT', 'es-ES', 'th-TH'].map(async (locale) => {
      const { page } = await stage.openPhoneOf('marisol', { locale, width: 320 });
      for (const route of ['CheckinArmed', 'Nudge', 'CheckinLog', 'YourThree', 'CircleInvitation', 'PanicDrill']) {
        await openRoute(page, route);
        await page.waitForTimeout(500);
        assert.deepEqual(await cutTexts(page), [], `${locale} ${route}`);
      }
    }),
  );
});
