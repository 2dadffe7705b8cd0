import assert from 'node:assert/strict';
import { test } from 'node:test';
import { button, field, heading, loseAnswers, type Phone, setTestStage, tab } from './harness.ts';

const stage = setTestStage();

async function openMessages(username: string): Promise<Phone> {
  const phone = await stage.openPhoneOf(username, { width: 360 });
  await tab(phone.page, 'Messages').click();
  return phone;
}

test('a handle whose claim got no answer is not asked for again', async () => {
  const { page } = await openMessages('imani');
  await field(page, 'handle').fill('@Amber_Fox ');
  await loseAnswers(page, '/messenger/messages/username', { method: 'POST' });
  await button(page, 'Use @amber_fox').click();
  await heading(page, '@amber_fox').waitFor();
  await button(page, 'Show me my share code').click();
  await heading(page, 'My code').waitFor();
});

test('trying again to see the code does not end the one in use; nobody can write to herself', async () => {
  const [first, second] = [await openMessages('noor'), await openMessages('noor')];
  const openCode = async ({ page }: Phone) => {
    await button(page, 'New').click();
    // An empty list offers it as well.
    await button(page, 'Show my code').last().click();
  };
  await openCode(first);
  await button(first.page, 'Copy link').waitFor();
  await stage.control('rules', { path: '/messenger/messages/sharecode', status: 503, times: 1 });
  await openCode(second);
  await button(second.page, 'Try again').click();
  await heading(second.page, 'Your code isn’t on this phone').waitFor();

  const { page } = first;
  await button(page, 'Back').click();
  await button(page, 'New').click();
  await button(page, 'Enter a handle').click();
  await field(page, 'exact handle').fill('noor');
  await page.keyboard.press('Enter');
  await page.getByText('Verified').last().waitFor();
  assert.equal(await button(page, 'Message them').count(), 0);
});

test('a notification that starts the app leads to its conversation', async () => {
  const noor = await openMessages('noor');
  const { page } = noor;
  await button(page, 'New').waitFor();
  const theo = await openMessages('theo');
  await button(theo.page, 'New').click();
  await button(theo.page, 'Enter a handle').click();
  await field(theo.page, 'exact handle').fill('noor');
  await theo.page.keyboard.press('Enter');
  await button(theo.page, 'Message them').click();
  await field(theo.page, 'Message').last().fill('It is theo');
  await button(theo.page, 'Send').click();
  await page.getByText('It is theo').waitFor();

  await noor.context.addInitScript(() => {
    window.phoneLaunch = { push: { event_type: 'messages.new_message', thread_id: 'u-theo' } };
  });
  await page.reload();
  await button(page, '@theo').waitFor();
  await page.getByText('It is theo').last().waitFor();
});

test('a sign-in without an answer is tried again by itself, a refused one when Messages is opened again', async () => {
  const path = '/messenger/messages/auth/handoff';
  await stage.control('rules', { path, status: 503, times: 2 });
  const first = await openMessages('theo');
  await button(first.page, 'New').waitFor();

  await stage.control('rules', { path, status: 401, times: 1 });
  const { page } = await openMessages('noor');
  const landing = page.getByText('Open Messages from your Kestrava app to sign in.');
  await landing.waitFor();
  await page.evaluate(() => window.phone.background());
  await page.evaluate(() => window.phone.foreground());
  await page.waitForTimeout(500);
  await landing.waitFor();
  await tab(page, 'Apps').click();
  await tab(page, 'Messages').click();
  await button(page, 'New').waitFor();
});
