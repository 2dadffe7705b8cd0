import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Locator, Page } from 'playwright-core';
import { assertAccessible, button, field, loseAnswers, openRoute, PIN, putAway, setTestStage, tab } from './harness.ts';

const stage = setTestStage();

const API = '/escorts/v1';

const unlock = (page: Page) => page.getByLabel('PIN').pressSequentially(PIN);

/** A renewed session locks the app; it is renewed when the phone tells the back end which page is in front. */
async function lock(page: Page, username: string) {
  await stage.control('expire-tokens', { username });
  await putAway(page, 1);
  await page.getByLabel('PIN').waitFor();
}

/** Until the line is mended, calls of this path do not reach the back end, or only those of one method. */
const cutLine = (path: string, method?: string) => stage.control('rules', { method, path: API + path, drop: true });
const mendLine = () => fetch(`${stage.standIn.url}/control/rules`, { method: 'DELETE' });

/** The addresses of the photos in the editor, in their order. */
const photosInOrder = (page: Page) =>
  page
    .getByRole('slider')
    .evaluateAll((tiles) =>
      tiles
        .sort((one, other) => Number(one.ariaValueNow) - Number(other.ariaValueNow))
        .map((tile) => tile.querySelector('img')?.src),
    );

async function addPhoto(page: Page, name: string, count: number) {
  const chooser = page.waitForEvent('filechooser');
  await button(page, 'Add').click();
  await (await chooser).setFiles(`src/assets/images/${name}.png`);
  await page
    .getByRole('slider')
    .nth(count - 1)
    .waitFor();
}

interface Point {
  x: number;
  y: number;
}

/** Moves a finger over the page: it stays for a while where it comes down, then goes from point to point. */
async function touch(page: Page, [from, ...path]: [Point, ...Point[]], holdMs = 0) {
  const devtools = await page.context().newCDPSession(page);
  const send = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: Point[]) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints });
  await send('touchStart', [from]);
  await page.waitForTimeout(holdMs);
  let last = from;
  for (const next of path) {
    for (let step = 1; step <= 8; step += 1) {
      const part = step / 8;
      await send('touchMove', [{ x: last.x + (next.x - last.x) * part, y: last.y + (next.y - last.y) * part }]);
      await page.waitForTimeout(16);
    }
    last = next;
  }
  await send('touchEnd', []);
  await devtools.detach();
}

async function middleOf(target: Locator): Promise<Point> {
  await target.scrollIntoViewIfNeeded();
  const box = await target.boundingBox();
  assert(box);
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

const saved = (page: Page, times: number) =>
  page.waitForFunction(
    (count) => window.phone.calls.filter(({ args }) => args[0] === 'Saved.').length === count,
    times,
  );

test('a member builds a listing in six steps, and visitors see it once it is approved', async () => {
  const { page } = await stage.openPhoneOf('noor');
  await openRoute(page, 'Escorts');
  await button(page, 'I understand').click();
  await button(page, 'Start your listing').click();
  await field(page, 'Working name').fill('Noor');
  await field(page, 'Short bio').fill('Quiet evenings, good talks.');
  await page.getByRole('radio', { name: 'Women' }).click();
  await page.getByRole('checkbox', { name: /18 or over/ }).click();
  await button(page, 'Continue').click();

  await page.getByText('1 of 6 done').waitFor();
  await button(page, 'Continue').click();
  await page.getByRole('radio', { name: /^E8/ }).click();
  await button(page, 'Save district').click();
  await saved(page, 1);
  await button(page, 'Back').last().click();

  await page.getByText('2 of 6 done').waitFor();
  await button(page, 'Continue').click();
  await page.getByRole('checkbox', { name: 'Couples' }).click();
  await page.getByRole('checkbox', { name: 'Massage' }).click();
  await button(page, 'Save').click();
  await saved(page, 2);
  await button(page, 'Back').last().click();

  await page.getByText('3 of 6 done').waitFor();
  await button(page, 'Continue').click();
  for (const [index, name] of ['avatar-king', 'avatar-queen', 'logo', 'ovelo-icon-512'].entries()) {
    await addPhoto(page, name, index + 1);
  }
  const before = await photosInOrder(page);
  await page.getByRole('slider', { name: '4' }).press('ArrowLeft');
  await page.waitForFunction(() => window.phone.calls.some(({ args }) => args[0] === 'Order saved.'));
  const order = await photosInOrder(page);
  assert.deepEqual(order, [before[0], before[1], before[3], before[2]]);
  await assertAccessible(page);
  await button(page, 'Back').last().click();

  await page.getByText('4 of 6 done').waitFor();
  await button(page, 'Continue').click();
  await button(page, 'Add a row').click();
  await field(page, 'Length').fill('1 hour');
  await field(page, 'Incall').fill('180');
  await button(page, 'Save').click();
  await saved(page, 3);
  await button(page, 'Back').last().click();

  await page.getByText('5 of 6 done').waitFor();
  await button(page, 'Continue').click();
  await field(page, 'Booking terms').fill('Write first.');
  await button(page, 'Save').click();
  await saved(page, 4);
  await button(page, 'Back').last().click();

  await page.getByText('6 of 6 done').waitFor();
  await button(page, 'Continue').click();
  await button(page, 'Publish listing').click();
  // The toast about the last photo says "in review", too.
  await page.getByRole('heading', { name: 'In review' }).waitFor();

  await stage.control('escorts/review-media', { decision: 'approve' });
  await stage.control('escorts/review', { decision: 'approve' });
  await openRoute(page, 'EscortsBrowse');
  const directory = page.frameLocator('iframe');
  await directory.getByText('Noor').click();
  await directory.getByText('£180').waitFor();
  assert.deepEqual(
    await directory
      .locator('.photos img')
      .evaluateAll((photos) => photos.map((photo) => (photo as HTMLImageElement).src)),
    order,
  );

  await openRoute(page, 'EscortsPause');
  await button(page, 'Pause my listing').click();
  await page.getByText('Your listing is paused').first().waitFor();
  const visit = async () => (await fetch(`${stage.standIn.url}/directory/`)).text();
  assert.doesNotMatch(await visit(), /Noor/);
  await button(page, 'Show my listing again').click();
  await page.getByText('Your listing is live').first().waitFor();
  assert.match(await visit(), /Noor/);
});

test('a draft is discarded only when that is confirmed', async () => {
  const { page } = await stage.openPhoneOf('theo');
  await openRoute(page, 'EscortsApplication');
  await field(page, 'Working name').fill('Theo');
  await page.getByRole('radio', { name: 'Men', exact: true }).click();
  await page.getByRole('checkbox', { name: /18 or over/ }).click();
  await button(page, 'Continue').click();
  await page.getByText('1 of 6 done').waitFor();
  await openRoute(page, 'Escorts');
  await button(page, 'I understand').click();
  await button(page, 'About me written: to do').click();
  await field(page, 'About me').fill('Never saved.');
  await openRoute(page, 'Escorts');
  await button(page, 'Discard listing').click();
  assert.equal(await stage.countCalls('DELETE', `${API}/provider/profile`), 0);
  await button(page.getByRole('alertdialog'), /^Discard/).click();
  await button(page, 'Start your listing').waitFor();

  // The next listing begins without the words for this one.
  await openRoute(page, 'EscortsAboutYou');
  assert.equal(await field(page, 'About me').inputValue(), '');
});

test('a swipe over the photos scrolls the page, a held photo follows the finger and the page stays', async () => {
  const { page } = await stage.openPhoneOf('marisol', { width: 320, height: 480 });
  const photo = (place: number) => page.getByRole('slider', { name: String(place) });
  await openRoute(page, 'EscortsMedia');
  await photo(3).waitFor();
  const order = await photosInOrder(page);
  const top = async () => (await photo(1).boundingBox())?.y ?? Number.NaN;
  const start = await top();

  const { x, y } = await middleOf(photo(1));
  await touch(page, [
    { x, y },
    { x, y: y - 80 },
  ]);
  assert((await top()) < start - 20);
  assert.deepEqual(await photosInOrder(page), order);

  const [from, to] = [await middleOf(photo(1)), await middleOf(photo(2))];
  const before = await top();
  await touch(page, [from, to], 400);
  await page.waitForFunction(() => window.phone.calls.some(({ args }) => args[0] === 'Order saved.'));
  assert.deepEqual(await photosInOrder(page), [order[1], order[0], order[2]]);
  assert.equal(await top(), before);
});

test('a photo whose answer was lost is shown, and a listing in review can be discarded', async () => {
  const { page } = await stage.openPhoneOf('marisol');
  await stage.control('escorts/review', { decision: 'hold' });
  await stage.control('escorts/status', { username: 'marisol', status: 'pending_approval' });
  await openRoute(page, 'EscortsMedia');
  await page.getByRole('slider', { name: '3' }).waitFor();
  await loseAnswers(page, `${API}/provider/media/upload`, { method: 'POST' });
  await addPhoto(page, 'avatar-queen', 4);

  await openRoute(page, 'EscortsMy');
  await button(page, 'Discard listing').click();
  await button(page, 'Discard').click();
  await page.getByText('Not started yet.').waitFor();
});

test('a video that is chosen again after a lost answer is added once', async () => {
  const { page } = await stage.openPhoneOf('marisol');
  await openRoute(page, 'EscortsMedia');
  await page.getByRole('slider', { name: '3' }).waitFor();
  await loseAnswers(page, `${API}/provider/media/video`, { method: 'POST', times: 1 });
  const choose = async () => {
    const chooser = page.waitForEvent('filechooser');
    await button(page, 'Add a video').click();
    await (await chooser).setFiles({ name: 'clip.mp4', mimeType: 'video/mp4', buffer: Buffer.from('....ftypisom') });
  };
  await cutLine('/provider/media', 'GET');
  await choose();
  const retry = button(page, 'Try again');
  await retry.waitFor();
  await mendLine();
  await retry.click();
  await choose();
  await page.waitForFunction(() => window.phone.calls.some(({ args }) => /in review/.test(String(args[0]))));
  assert.equal(await button(page, /Checked video/).count(), 1);
});

test('a change whose answer was lost is reported as made', async () => {
  const { page } = await stage.openPhoneOf('marisol');
  const toasts = () => page.evaluate(() => window.phone.calls.map(({ args }) => args[0]));
  await loseAnswers(page, `${API}/provider/pause`, { method: 'POST' });
  await openRoute(page, 'EscortsPause');
  await button(page, 'Pause my listing').click();
  await button(page, 'Show my listing again').waitFor();
  assert((await toasts()).includes('Your listing is paused.'));

  await stage.control('escorts/status', { username: 'marisol', status: 'building' });
  await stage.control('escorts/review', { decision: 'hold' });
  await loseAnswers(page, `${API}/provider/profile/submit`, { method: 'POST' });
  await openRoute(page, 'Escorts', { focusPublish: true });
  await button(page, 'I understand').click();
  await button(page, 'Publish listing').click();
  await page.getByText('Your listing is with the moderators.').waitFor();
  assert((await toasts()).includes('Submitted for review.'));

  await loseAnswers(page, `${API}/provider/profile`, { method: 'DELETE' });
  await button(page, 'Discard listing').click();
  await button(page, 'Discard').click();
  await button(page, 'Start your listing').waitFor();
  assert.equal(await page.getByText('Could not discard').count(), 0);
  assert.deepEqual(
    (await toasts()).filter((text) => /Could not|wrong/.test(String(text))),
    [],
  );
});

test('each tap on the reminder extends the badge once, also when the lock takes its page away', async () => {
  const { page } = await stage.openPhoneOf('marisol', { pin: PIN });
  const extended = () =>
    page.evaluate(() => window.phone.calls.filter(({ args }) => args[0] === 'Available for 4 more hours.').length);
  const tapReminder = () =>
    page.evaluate(() => window.phone.push({ event_type: 'escorts.live_expiring' }, { opened: true }));
  await openRoute(page, 'EscortsAvailability');
  await button(page, 'Switch on for 4 hours').click();
  await page.getByText('4h 0m').waitFor();

  await stage.control('clock', { offsetMs: 226 * 60_000 });
  await tapReminder();
  await page.getByText('7h 46m').waitFor();
  assert.equal(await extended(), 1);

  await tapReminder();
  await lock(page, 'marisol');
  await unlock(page);
  await openRoute(page, 'EscortsAvailability');
  await page.getByText('You are available now').waitFor();
  await page.waitForTimeout(1000);
  assert.equal(await extended(), 2);
});

test('a change of the badge that got no answer is looked up, and never shown as off', async () => {
  const { page } = await stage.openPhoneOf('marisol');
  await openRoute(page, 'EscortsAvailability');
  await button(page, 'Switch on for 4 hours').waitFor();
  await loseAnswers(page, `${API}/provider/live`, { method: 'POST' });
  await button(page, 'Switch on for 4 hours').click();
  await page.getByText('You are available now').waitFor();
  assert.equal(await page.getByText('Could not reach').count(), 0);

  await cutLine('/provider/live*');
  await button(page, 'Switch off now').click();
  await button(page, 'Try again').waitFor();
  assert.equal(await page.getByText('You are not available now').count(), 0);
  await mendLine();
  await button(page, 'Try again').click();
  await page.getByText('You are available now').waitFor();
});

test('a provider answers an enquiry over a bad line, reports it and blocks its writer', async () => {
  const { page } = await stage.openPhoneOf('marisol');
  const write = (text: string) => stage.control('escorts/write', { username: 'marisol', name: 'Sam', text });
  await write('Are you free tonight?');
  await openRoute(page, 'EscortsEnquiries');
  await button(page, /^Sam/).click();
  await page.getByText('Are you free tonight?').last().waitFor();

  await cutLine('/conversations/*/messages', 'POST');
  await field(page, 'Reply…').fill('Yes, from eight.');
  await button(page, 'Reply…').click();
  await page.getByText('Couldn’t send. Try again.').waitFor();
  assert.equal(await field(page, 'Reply…').inputValue(), 'Yes, from eight.');
  // The failure does not stand over an empty field when the page opens the next time.
  await field(page, 'Reply…').fill('');
  await button(page, 'Back').last().click();
  await button(page, /^Sam/).click();
  await field(page, 'Reply…').fill('Yes, from eight.');
  assert.equal(await page.getByText('Couldn’t send. Try again.').count(), 0);

  await mendLine();
  await loseAnswers(page, `${API}/conversations/*/messages`, { method: 'POST' });
  await button(page, 'Reply…').click();
  await page.waitForFunction(() => document.querySelector('textarea')?.value === '');
  assert.equal(await page.getByText('Yes, from eight.').count(), 1);

  const hold = async () => {
    await page.getByText('Are you free tonight?').last().click({ delay: 800 });
  };
  await hold();
  await button(page, 'Report this message').click();
  await page.getByRole('radio', { name: 'Scam or fake' }).click();
  await button(page, 'Send report').click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  const reports = (await (await fetch(`${stage.standIn.url}/control/escorts/reports`)).json()) as object[];
  assert.equal(reports.length, 1);

  await hold();
  await loseAnswers(page, `${API}/conversations/*/block`, { method: 'POST', times: 1 });
  await button(page, 'Block Sam').click();
  await button(page, 'Block').click();
  await page.getByRole('radio', { name: 'Blocked (1)' }).click();
  await assert.rejects(write('Hello?'));
  await button(page, 'Unblock').click();
  // The page's own button has the same name, and is there before the question.
  await button(page.getByRole('alertdialog'), 'Unblock').click();
  await button(page, /^Sam/).click({ delay: 800 });
  await button(page, 'Block Sam').click();
  await button(page, 'Block').click();
  await page.getByRole('radio', { name: 'Blocked (1)' }).waitFor();
  assert.equal(await button(page, /^Sam/).count(), 0);
  await button(page, 'Archive').first().click();
  await page.getByRole('radio', { name: 'Archived (1)' }).click();
  await button(page, 'Unarchive').click();
  await page.getByRole('radio', { name: 'Archived (1)' }).waitFor({ state: 'detached' });
});

test('a screen reader meets a long thread in the order of the page, and keeps its place in it', async () => {
  await stage.control('escorts/fill', { username: 'marisol', conversations: 0, messages: 200 });
  const { page } = await stage.openPhoneOf('marisol', { launch: { screenReader: true } });
  await openRoute(page, 'EscortsEnquiries');
  await button(page, /^Regular/).click();
  const message = (number: number) => page.getByText(new RegExp(`^Message ${number}\\.`)).last();
  const isInSight = async (number: number) => {
    const { y = -1 } = (await message(number).boundingBox()) ?? {};
    return y > 0 && y < 844;
  };
  await field(page, 'Reply…').waitFor();
  await page.waitForTimeout(300);
  assert(await isInSight(1));
  const drawn = page.getByText(/^Message \d+\./).filter({ visible: true });
  assert.match((await drawn.allTextContents()).join(' '), /^Message 40.*Message 39.*Message 2.*Message 1\./);

  await message(34).scrollIntoViewIfNeeded();
  await message(80).waitFor({ state: 'attached' });
  await page.waitForTimeout(300);
  assert(await isInSight(34));
});

test('a reply that is still on its way cannot be sent again from the page that was opened anew', async () => {
  const { page } = await stage.openPhoneOf('marisol');
  await stage.control('rules', { method: 'POST', path: `${API}/conversations/*/messages`, delayMs: 3000 });
  await openRoute(page, 'EscortsEnquiries');
  await button(page, /^Daniel/).click();
  await field(page, 'Reply…').fill('With pleasure.');
  await button(page, 'Reply…').click();
  await button(page, 'Back').last().click();
  await button(page, /^Daniel/).click();
  assert.equal(await button(page, 'Reply…').isDisabled(), true);
  await page.waitForFunction(() => document.querySelector('textarea')?.value === '');
  assert.equal(await page.getByText('With pleasure.').filter({ visible: true }).count(), 1);
});

test('enquiries that cannot be loaded read neither as none nor as read', async () => {
  const { page } = await stage.openPhoneOf('marisol');
  await openRoute(page, 'EscortsEnquiries');
  await button(page, 'Archive').first().click();
  await page.getByRole('radio', { name: 'Archived (1)' }).waitFor();
  await button(page, 'Archive').click();
  await page.getByText('No enquiries yet.').waitFor();
  await cutLine('/conversations', 'GET');
  await openRoute(page, 'EscortsAbout');
  await openRoute(page, 'EscortsEnquiries');
  await button(page, 'Tap to retry').waitFor();
  assert.equal(await page.getByText('No enquiries yet.').count(), 0);
  await mendLine();
  await button(page, 'Tap to retry').click();
  await page.getByText('No enquiries yet.').waitFor();

  await page.getByRole('radio', { name: 'Archived (2)' }).click();
  await cutLine('/conversations/*/messages', 'GET');
  await button(page, /^Daniel/).click();
  await button(page, 'Tap to retry').waitFor();
  assert.equal(await stage.countCalls('POST', `${API}/conversations/*/read`), 0);
  await mendLine();
  const markedAsRead = page.waitForResponse('**/conversations/*/read');
  await button(page, 'Tap to retry').click();
  await page.getByText('Hello Marisol, are you free for dinner on Friday?').last().waitFor();
  await markedAsRead;
});

test('a listing whose review ended over night reads so when the app comes back', async () => {
  const { page } = await stage.openPhoneOf('marisol');
  await stage.control('escorts/review', { decision: 'hold' });
  await stage.control('escorts/status', { username: 'marisol', status: 'pending_approval' });
  await openRoute(page, 'EscortsMy');
  await button(page, 'Discard listing').waitFor();
  await stage.control('escorts/status', { username: 'marisol', status: 'live' });
  await putAway(page, 600);
  await page.getByText('Public on the directory.').waitFor();
  assert.equal(await button(page, 'Discard listing').count(), 0);
});

test('a listing that is not public does not hide the directory', async () => {
  const { page } = await stage.openPhoneOf('marisol');
  await stage.control('escorts/status', { username: 'marisol', status: 'building' });
  await openRoute(page, 'EscortsCounts');
  await button(page, 'View as visitor').click();
  await button(page, 'Retry').waitFor();
  await tab(page, /^Enquiries/).click();
  await tab(page, 'Browse').click();
  await page.frameLocator('iframe').getByText('Saoirse').waitFor();
});

test('a save leaves out a line that was not added, and a price that names two', async () => {
  const { page } = await stage.openPhoneOf('marisol');
  await openRoute(page, 'EscortsOffer');
  await field(page, 'Add something you do').fill('Tea');
  await button(page, 'Save').click();
  await saved(page, 1);
  assert.equal(await field(page, 'Add something you do').inputValue(), 'Tea');
  assert.equal(await button(page, 'Remove Tea').count(), 0);

  await openRoute(page, 'EscortsRates');
  await button(page, 'Add a row').click();
  await field(page, 'Length').last().fill('Dinner');
  await field(page, 'Incall').last().fill('150-200');
  await button(page, 'Save').click();
  await page.getByText(/^Not saved\./).waitFor();
  await field(page, 'Incall').last().fill('');
  await button(page, 'Save').click();
  await page.getByText(/^Saved, without the rows/).waitFor();
  assert.notEqual(await field(page, 'Length').last().inputValue(), 'Dinner');
});

test('what was changed and not saved ends with the page: visitors still see the listing as it was', async () => {
  const { page } = await stage.openPhoneOf('marisol', { pin: PIN });
  await openRoute(page, 'EscortsContact');
  const terms = field(page, 'Booking terms');
  const storedTerms = await terms.inputValue();
  await terms.fill('Dinner first.');
  await page.getByRole('switch', { name: 'Messages' }).click();
  await button(page, 'Back to Kestrava').click();
  await openRoute(page, 'EscortsContact');
  assert.equal(await terms.inputValue(), storedTerms);
  assert(await page.getByRole('switch', { name: 'Messages' }).isChecked());

  // The lock spares what was typed, with its currency, and nothing else.
  await openRoute(page, 'EscortsRates');
  const rows = button(page, 'Remove this row');
  await rows.first().waitFor();
  const count = await rows.count();
  await rows.first().click();
  await button(page, 'Add a row').click();
  await field(page, 'Length').last().fill('Dinner');
  await field(page, 'Incall').last().fill('400');
  await page.getByRole('radio', { name: 'EUR' }).click();
  await lock(page, 'marisol');
  await unlock(page);
  await tab(page, 'Apps').waitFor();
  await openRoute(page, 'EscortsRates');
  await field(page, 'Length').last().waitFor();
  assert.equal(await rows.count(), count + 1);
  assert.equal(await field(page, 'Incall').last().inputValue(), '400');
  assert(await page.getByRole('radio', { name: 'EUR' }).isChecked());
});

test('on a phone whose clock runs ahead the badge reads as visitors see it, and can be switched off', async () => {
  const { page } = await stage.openPhoneOf('marisol');
  await page.evaluate(() => {
    const now = Date.now;
    Date.now = () => now() + 6 * 3_600_000;
  });
  await openRoute(page, 'EscortsAvailability');
  await button(page, 'Switch on for 4 hours').click();
  await page.getByText('You are available now').waitFor();
  await button(page, 'Switch off now').click();
  await page.getByText('You are not available now').waitFor();
});

test('neither a broken line nor the lock costs anything that was typed into an editor', async () => {
  const { page } = await stage.openPhoneOf('marisol', { pin: PIN });
  await cutLine('/provider/profile', 'PUT');
  await openRoute(page, 'EscortsAboutYou');
  await field(page, 'About me').fill('I like long evenings.');
  await button(page, 'Save').click();
  await page.waitForFunction(() => window.phone.calls.some(({ args }) => /Could not reach/.test(String(args[0]))));
  await lock(page, 'marisol');
  await unlock(page);
  await tab(page, 'Apps').waitFor();
  await mendLine();
  await openRoute(page, 'EscortsAboutYou');
  assert.equal(await field(page, 'About me').inputValue(), 'I like long evenings.');
  await button(page, 'Save').click();
  await page.waitForFunction(() => window.phone.calls.some(({ args }) => args[0] === 'Saved.'));

  await openRoute(page, 'EscortsRates');
  await button(page, 'Add a row').click();
  await field(page, 'Length').last().fill('Dinner');
  await field(page, 'Incall').last().fill('1,200');
  await button(page, 'Save').click();
  await page.waitForFunction(() => window.phone.calls.filter(({ args }) => args[0] === 'Saved.').length === 2);
  assert.equal(await field(page, 'Incall').last().inputValue(), '1200');
  await openRoute(page, 'EscortsBrowse');
  const directory = page.frameLocator('iframe');
  await directory.getByText('Marisol').click();
  await directory.getByText('£1200').waitFor();
  await directory.getByText('I like long evenings.').waitFor();
});

test('an application whose answer was lost leads on to the steps', async () => {
  const { page } = await stage.openPhoneOf('noor');
  await openRoute(page, 'EscortsApplication');
  await field(page, 'Working name').fill('Noor');
  await page.getByRole('radio', { name: 'Women' }).click();
  await page.getByRole('checkbox', { name: /18 or over/ }).click();
  await loseAnswers(page, `${API}/provider/application`, { method: 'POST' });
  await button(page, 'Continue').click();
  await page.getByText('1 of 6 done').waitFor();
});
