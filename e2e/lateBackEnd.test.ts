import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { button, field, heading, openRoute, setTestStage, tab } from './harness.ts';

const stage = setTestStage();

async function hold(page: Page, target: ReturnType<typeof button>) {
  const place = await target.boundingBox();
  assert(place, `no place for ${target}`);
  await page.mouse.move(place.x + place.width / 2, place.y + place.height / 2);
  await page.mouse.down();
  await page.clock.runFor(2100);
  await page.mouse.up();
}

test('what a back end has accepted counts, although its reads show it five seconds later', async () => {
  const phones = await Promise.all(['marisol', 'noor', 'marisol'].map((username) => stage.openPhoneOf(username)));
  const [marisol, noor] = phones.map(({ page }) => page) as [Page, Page];
  for (const page of [marisol, noor]) {
    await button(page, 'Check in on me').waitFor();
    await page.clock.install();
  }
  await openRoute(marisol, 'Devices');
  await marisol.getByText('This phone').waitFor();
  await openRoute(marisol, 'Launcher');
  await stage.control('loose-answers', { on: true });

  await hold(marisol, tab(marisol, 'Shout'));
  await heading(marisol, 'Alert sent').waitFor();
  await heading(noor, 'Marisol').waitFor();
  await marisol.clock.runFor(10_000);
  assert(await heading(marisol, 'Alert sent').isVisible());
  await noor.getByText('needs help', { exact: true }).waitFor();
  await button(noor, "I'm going").click();
  await button(noor, "✓ I'm going").waitFor();
  await marisol.getByText('On the way').waitFor();
  await hold(marisol, button(marisol, "Hold to cancel · I'm safe"));
  await button(marisol, 'Check in on me').click();

  await hold(marisol, button(marisol, 'Hold to start · 60 min'));
  await heading(marisol, 'Checking in').waitFor();
  await button(marisol, 'Back to Kestrava').click();
  await button(marisol, /^60 min/).click();
  await hold(marisol, button(marisol, "Hold · I'm safe"));
  await button(marisol, 'Check in on me').waitFor();

  await button(marisol, /^Caveo/).click();
  await button(marisol, 'I understand').click();
  await openRoute(marisol, 'ReportForm');
  await marisol.getByPlaceholder('+44 7700 900000').last().fill('07700 900999');
  for (const name of ['Violence', 'Aggressive', 'A weapon was involved', 'Verbally abusive']) {
    await marisol.getByRole('checkbox', { name }).click();
  }
  await field(marisol, 'What happened?').fill('He was late. '.repeat(7));
  await button(marisol, 'Submit report').click();
  await heading(marisol, 'Report submitted').waitFor();
  assert.equal(await stage.countCalls('POST', '/caveo/reports'), 1);

  await openRoute(marisol, 'Devices');
  await button(marisol, 'Sign out').first().click();
  await button(marisol.getByRole('alertdialog'), 'Sign out').click();
  await marisol.getByRole('alertdialog').waitFor({ state: 'detached' });
  await marisol.clock.runFor(1000);
  assert.equal(await marisol.getByRole('alertdialog').count(), 0);
  assert.equal(await stage.countCalls('POST', '/devices/*/revoke'), 1);
});

test('a rehearsal that was done is not asked for again, although the back end does not know of it yet', async () => {
  const { page } = await stage.openPhoneOf('imani');
  await stage.control('loose-answers', { on: true });
  await openRoute(page, 'CheckinLog');
  await page.getByText('Do the quick walkthrough').waitFor();
  await button(page, 'How it works').click();
  await button(page, 'Skip').click();
  await page.getByText('this check-in would reach nobody').waitFor();
});
