import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { assertAccessible, button, setTestStage, signIn, tab } from './harness.ts';

const stage = setTestStage();

/** The messenger on a new phone. */
async function openMessenger(username = 'noor') {
  const phone = await stage.openPhone({ width: 360 });
  // The backup is opened with the password.
  await signIn(phone.page, username);
  await tab(phone.page, 'Messages').click();
  return phone;
}

async function savePerson(page: Page, handle: string) {
  await button(page, 'New').click();
  await button(page, 'Enter a handle').click();
  await page.getByPlaceholder('exact handle').fill(handle);
  await page.keyboard.press('Enter');
  await button(page, 'Save to contacts').click();
}

test('who loses her phone has her saved people back on the next one', async () => {
  const { page } = await openMessenger();
  await savePerson(page, 'theo');
  await page.getByRole('dialog', { name: 'Your saved people are backed up' }).waitFor();
  await assertAccessible(page);
  await button(page, 'Got it').click();

  await button(page, 'Settings').click();
  await button(page, /^Backup/).click();
  await page.getByText('Last backed up just now').waitFor();
  await assertAccessible(page);
  await button(page, /^Recovery phrase/).click();
  await button(page, 'I have written them down').click();
  await button(page, /^Recovery phrase.*Set/).waitFor();

  const next = await openMessenger();
  await next.page.getByText('1 person is back').waitFor();
  await button(next.page, 'Open Messages').click();
  await next.page.getByText('Contacts', { exact: true }).click();
  await next.page.getByText('@theo').first().waitFor();
});

test('another device is let in by its code, gets the history, and is removed again', { timeout: 90_000 }, async () => {
  const { page } = await openMessenger('marisol');
  await button(page, 'Settings').waitFor();
  // The question waits until the messenger is visible.
  await button(page, 'Back to Kestrava').click();
  const { deviceId } = (await stage.control('linked-devices', { username: 'marisol' })) as { deviceId: string };
  const screen = async () => {
    const response = await fetch(`${stage.standIn.url}/control/linked-devices/${deviceId}`);
    return (await response.json()) as { code: string; historyEnded: boolean };
  };
  await page.waitForTimeout(6000);
  assert.equal(await button(page, 'Approve').count(), 0);

  await tab(page, 'Messages').click();
  const question = page.getByRole('dialog', { name: 'Link a new device?' });
  await question.waitFor();
  // Both change their code every three minutes.
  const { code } = await screen();
  await question.getByText(`${code.slice(0, 3)} ${code.slice(3)}`).waitFor();
  await assertAccessible(page);
  await button(page, 'Approve').click();
  while (!(await screen()).historyEnded) await page.waitForTimeout(200);

  await button(page, 'Settings').click();
  await button(page, /^Linked devices/).click();
  await stage.control('rules', { method: 'DELETE', path: '/messenger/messages/devices/*', status: 503, times: 1 });
  const remove = async () => {
    await button(page, 'Remove Desktop').click();
    await button(page.getByRole('alertdialog'), 'Remove').click();
  };
  await remove();
  await page.getByText(/^Couldn’t reach the server/).waitFor();
  await remove();
  await button(page, 'Remove Desktop').waitFor({ state: 'detached' });
});
