import assert from 'node:assert/strict';
import { after, before, beforeEach, test } from 'node:test';
import type { Page } from 'playwright-core';
import { end, type Phone, type Stage, setStage, signIn } from './harness.ts';

let stage: Stage;
before(async () => {
  stage = await setStage();
});
after(() => stage.close());
beforeEach(() => stage.control('reset'));

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last();

async function openMessages(username: string): Promise<Phone> {
  const phone = await stage.openPhone({ width: 360 });
  await signIn(phone.page, username);
  await phone.page.getByRole('tab', { name: 'Messages' }).click();
  return phone;
}

test('a handle whose claim got no answer is not asked for again', async () => {
  const phone = await openMessages('imani');
  const { page } = phone;
  await page.getByRole('textbox', { name: 'handle' }).fill('@Amber_Fox ');
  await stage.control('rules', { path: '/messenger/messages/username', method: 'POST', drop: 'answer', times: 1 });
  await button(page, 'Use @amber_fox').click();
  await page.getByRole('heading', { name: '@amber_fox' }).waitFor();
  await button(page, 'Show me my share code').click();
  await page.getByRole('heading', { name: 'My code' }).waitFor();
  await end(phone);
});

test('trying again to see the code does not end the one in use; nobody can write to herself', async () => {
  const [first, second] = [await openMessages('noor'), await openMessages('noor')];
  const openCode = async ({ page }: Phone) => {
    await button(page, 'New').click();
    await button(page, 'Show my code').click();
  };
  await openCode(first);
  await button(first.page, 'Copy link').waitFor();
  await stage.control('rules', { path: '/messenger/messages/sharecode', status: 503, times: 1 });
  await openCode(second);
  await button(second.page, 'Try again').click();
  await second.page.getByRole('heading', { name: 'Your code isn’t on this phone' }).waitFor();

  const { page } = first;
  await button(page, 'Back').click();
  await button(page, 'New').click();
  await button(page, 'Enter a handle').click();
  await page.getByRole('textbox', { name: 'exact handle' }).fill('noor');
  await page.keyboard.press('Enter');
  await page.getByText('Verified').last().waitFor();
  assert.equal(await page.getByRole('button', { name: 'Message them' }).count(), 0);
  await end(first, second);
});

test('a double tap blocks one person; a notification that starts the app leads to its conversation', async () => {
  const noor = await openMessages('noor');
  const { page } = noor;
  await button(page, 'New').waitFor();
  const senders = [];
  for (const username of ['theo', 'ploy']) {
    const sender = await openMessages(username);
    await button(sender.page, 'New').click();
    await button(sender.page, 'Enter a handle').click();
    await sender.page.getByRole('textbox', { name: 'exact handle' }).fill('noor');
    await sender.page.keyboard.press('Enter');
    await button(sender.page, 'Message them').click();
    await sender.page.getByRole('textbox', { name: 'Message', exact: true }).last().fill(`It is ${username}`);
    await button(sender.page, 'Send').click();
    await page.getByText(`It is ${username}`).waitFor();
    senders.push(sender);
  }
  await page.getByRole('button', { name: 'Block' }).first().dblclick();
  await page.getByText('It is ploy').waitFor({ state: 'detached' });
  await page.waitForTimeout(300);
  assert.equal(await page.getByRole('button', { name: 'Block' }).count(), 1);

  await noor.context.addInitScript(() => {
    window.phoneLaunch = { push: { event_type: 'messages.new_message', thread_id: 'u-theo' } };
  });
  await page.reload();
  await button(page, '@theo').waitFor();
  await page.getByText('It is theo').last().waitFor();
  await end(noor, ...senders);
});

test('a sign-in that failed is tried again when the app comes back', async () => {
  await stage.control('rules', { path: '/messenger/messages/auth/handoff', status: 401, times: 1 });
  const phone = await openMessages('noor');
  const { page } = phone;
  await page.getByText('Open Messages from your Kestrava app to sign in.').waitFor();
  await page.evaluate(() => window.phone.background());
  await page.evaluate(() => window.phone.foreground());
  await button(page, 'New').waitFor();
  await end(phone);
});
