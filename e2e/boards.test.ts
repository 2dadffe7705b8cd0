import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Locator, Page } from 'playwright-core';
import {
  assertAccessible,
  button,
  enterPin,
  field,
  heading,
  loseAnswers,
  openRoute,
  type Phone,
  passFirstStart,
  pressBack,
  putAway,
  setTestStage,
  tab,
} from './harness.ts';

const stage = setTestStage();

/** Pages further down the stack hold the same texts. */
const shown = (page: Page, text: string | RegExp) => page.getByText(text).filter({ visible: true }).first();

async function openOvelo(username: string): Promise<Phone> {
  const phone = await stage.openPhoneOf(username);
  await button(phone.page, /^Ovelo/).click();
  await button(phone.page, 'I understand').click();
  return phone;
}

/** Waits until the element is within the visible part of the page. */
async function isInSight(place: Locator) {
  await place.waitFor();
  await place.evaluate(
    (element) =>
      new Promise<void>((resolve) => {
        new IntersectionObserver(([entry]) => entry?.isIntersecting && resolve()).observe(element);
      }),
  );
}

const STORY = 'My neighbour thinks I am a night nurse. Today she asked me about her knee, and I think I was right.';

test('a story waits for a moderator, then a reader reacts to it and reports it', async () => {
  const writer = await openOvelo('marisol');
  await tab(writer.page, 'Write').click();
  const text = writer.page.getByRole('textbox');
  await text.fill(`He is on 07700 900123, keep away from him. ${'He never pays. '.repeat(100)}`);
  await button(writer.page, 'Submit for review').click();
  await isInSight(button(writer.page, 'Go to Caveo'));
  await assertAccessible(writer.page);
  // While she edits, the reason stays. It does not stand over an empty field when the page opens the next time.
  await text.fill('');
  assert(await button(writer.page, 'Go to Caveo').isVisible());
  await pressBack(writer.page);
  await tab(writer.page, 'Write').click();
  await text.waitFor();
  assert.equal(await button(writer.page, 'Go to Caveo').count(), 0);
  await text.fill(STORY);
  await stage.control('ovelo/review', { decision: 'hold' });
  await button(writer.page, 'Submit for review').click();
  await heading(writer.page, 'Your story is in review').waitFor();
  await tab(writer.page, 'My posts').click();
  const stories = writer.page.getByText(/^(In review|Live)$/);
  assert.equal(await stories.first().textContent(), 'In review');

  await stage.control('ovelo/review', { decision: 'approve' });
  const reader = await openOvelo('noor');
  await reader.page.getByText(STORY).waitFor();
  await button(reader.page, /^Sending love/)
    .first()
    .click();
  await button(reader.page, 'Sending love, selected').waitFor();
  await button(reader.page, 'Sending love, selected').locator('..').getByText('1', { exact: true }).waitFor();
  await assertAccessible(reader.page);
  await button(reader.page, 'More options').first().click();
  const sheet = reader.page.getByRole('dialog', { name: 'Report this story' });
  assert(await button(sheet, 'Send report').isDisabled());
  // Each opening of the sheet begins anew.
  await sheet.getByRole('textbox').fill('He is');
  await pressBack(reader.page);
  await sheet.waitFor({ state: 'detached' });
  await button(reader.page, 'More options').first().click();
  assert.equal(await sheet.getByRole('textbox').inputValue(), '');
  await sheet.getByRole('radio', { name: 'Scam or fake' }).click();
  await assertAccessible(reader.page);
  await stage.control('rules', { path: '/ovelo/v1/posts/*/report', status: 500, times: 1 });
  await button(sheet, 'Send report').click();
  await isInSight(sheet.getByText('Request failed (500)'));
  await button(sheet, 'Send report').click();
  await reader.page.getByText('Reported. Thanks for flagging.').waitFor();
  await reader.page.getByText(STORY).waitFor();

  await putAway(writer.page);
  await writer.page.getByText('In review', { exact: true }).waitFor({ state: 'detached' });
  assert.equal(await stories.first().textContent(), 'Live');
});

test('a shout goes up without its phone number, and its answer leads into the messenger', async () => {
  const poster = await stage.openPhoneOf('noor');
  await tab(poster.page, 'Shout').click();
  await button(poster.page, 'Your shouts').click();
  await button(poster.page, 'Put up a shout').click();
  await poster.page.getByRole('radio', { name: 'Ask a question' }).click();
  await field(poster.page, 'Headline').fill('Good dentist in Leeds?');
  const note = field(poster.page, 'Anything else');
  await note.fill('Call me on 07700 900123');
  await poster.page.getByText(/^No phone numbers/).waitFor();
  assert(await button(poster.page, 'Put it up').isDisabled());
  await assertAccessible(poster.page);
  await note.fill('One who explains before starting.');
  await button(poster.page, 'Put it up').click();
  await heading(poster.page, 'This is up now').waitFor();
  await button(poster.page, 'See your shouts').click();
  await poster.page.getByText('Good dentist in Leeds?').waitFor();
  await button(poster.page, 'Back').click();
  // The tab bar shows on the board but not on the member's own shouts: "Back" has led to the board.
  await tab(poster.page, 'Messages').click();
  await heading(poster.page, 'Messages').waitFor();

  const reader = await stage.openPhoneOf('marisol');
  await tab(reader.page, 'Shout').click();
  await reader.page.getByRole('radio', { name: 'Ask' }).click();
  await assertAccessible(reader.page);
  await button(reader.page, 'Ask a question. Good dentist in Leeds?').click();
  await button(reader.page, 'Answer Noor').click();
  const sheet = reader.page.getByRole('dialog', { name: 'Answering Noor' });
  await sheet.getByRole('textbox').fill('Mine is in Headingley, and kind.');
  await assertAccessible(reader.page);
  // The app ends before the messenger has signed in: the answer goes out the next time.
  await stage.control('rules', { path: '/messenger/messages/auth/handoff', status: 503, times: 2 });
  await button(sheet, 'Send to Messages').click();
  await reader.page.waitForTimeout(600);
  await reader.page.reload();
  await tab(reader.page, 'Messages').click();
  await shown(reader.page, 'Mine is in Headingley, and kind.').waitFor();
  await button(reader.page, '@noor').last().waitFor();
  await button(poster.page, /1 reply to your shout/).click();
  await shown(poster.page, 'Mine is in Headingley, and kind.').waitFor();
  await shown(poster.page, /From Shout · Ask a question/i).waitFor();
  await button(poster.page, 'Accept, @marisol').click();
  await field(poster.page, 'Message').waitFor();
  await button(poster.page, 'Back').last().click();
  await button(poster.page, 'Back').last().click();
  // Read and accepted, it is in no other list.
  await button(poster.page, '1 shout conversation').click();
  await button(poster.page, /Mine is in Headingley/).waitFor();

  await button(reader.page, 'Back').last().click();
  await button(reader.page, 'Put up a shout').waitFor();
});

test('an answer waits until the messenger has a handle for its writer', async () => {
  const poster = await stage.openPhoneOf('noor');
  await tab(poster.page, 'Messages').click();
  await heading(poster.page, 'Messages').waitFor();
  const { page } = await stage.openPhoneOf('imani');
  await tab(page, 'Shout').click();
  await button(page, /Sunny room in Leeds/).click();
  await button(page, 'Answer Noor').click();
  await page.getByRole('dialog').getByRole('textbox').fill('Is it still free?');
  await button(page, 'Send to Messages').click();
  await heading(page, 'Pick a handle').waitFor();
  await pressBack(page);
  await button(page, 'Answer Noor').waitFor();

  await pressBack(page);
  await tab(page, 'Messages').click();
  await page.getByRole('textbox').fill('imani_k');
  await button(page, 'Use @imani_k').click();
  await button(page, 'Open Messages').click();
  await shown(page, 'Is it still free?').waitFor();
  await button(poster.page, /1 reply to your shout/).waitFor();

  // Whichever way the thread is left, it leads back to the board.
  await button(page, '@noor').last().click();
  await button(page, 'Block @noor').click();
  await button(page.getByRole('alertdialog'), 'Block').click();
  await button(page, 'Put up a shout').waitFor();
});

test('what was typed is there again after the lock', async () => {
  const { page } = await stage.openPhone({ isFirstStart: true });
  await passFirstStart(page, 'marisol');
  await tab(page, 'Shout').click();
  await button(page, 'Put up a shout').click();
  const headline = field(page, 'Headline');
  await headline.fill('Company for a walk');
  await putAway(page, 3);
  await enterPin(page, 'Enter your PIN');
  await tab(page, 'Shout').click();
  await button(page, 'Put up a shout').click();
  assert.equal(await headline.inputValue(), 'Company for a walk');

  await button(page, 'Back').click();
  await button(page, 'Discard').click();
  await button(page, 'Put up a shout').click();
  assert.equal(await headline.inputValue(), '');
});

test('a story or a shout that was taken down without an answer is shown as taken down', async () => {
  const { page } = await openOvelo('marisol');
  await tab(page, 'My posts').click();
  const story = page.getByText(/^My cat has learned/);
  await story.waitFor();
  await loseAnswers(page, '/ovelo/v1/posts/*', { method: 'DELETE' });
  await button(page, 'Delete story').first().click();
  await button(page.getByRole('alertdialog'), 'Delete').click();
  await page.getByText('Story deleted.').waitFor();
  await story.waitFor({ state: 'detached' });

  await button(page, 'Back to Kestrava').click();
  await tab(page, 'Shout').click();
  await button(page, 'Your shouts').click();
  await loseAnswers(page, '/shout/mine/*', { method: 'POST' });
  await button(page, 'Take it down').click();
  await page.getByText('Taken down', { exact: true }).waitFor();
  assert.equal(await page.getByText(/^Could not take that down/).count(), 0);
});

test('shouts that cannot be loaded again are not called none', async () => {
  const { page } = await stage.openPhoneOf('marisol');
  for (const [route, path, none, failure] of [
    ['Shout', '/shout/board', 'Nothing on the board yet.', /^Could not load the board/],
    ['ShoutMine', '/shout/mine', 'You have not shouted yet.', /^Could not load your shouts/],
  ] as const) {
    await stage.control('rules', { path, status: 200, body: { shouts: [] }, times: 1 });
    await openRoute(page, route);
    await shown(page, none).waitFor();
    await stage.control('rules', { path, status: 503 });
    await putAway(page);
    await shown(page, failure).waitFor();
    assert.equal(await shown(page, none).count(), 0);
  }
});
