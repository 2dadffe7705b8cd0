import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { DEMO_PASSWORD } from '../standin/seed.ts';
import { assertAccessible, button, field, openRoute, setTestStage, signIn, tab } from './harness.ts';

const stage = setTestStage();
const NEW_PASSWORD = 'Another-pass-1';

/** The messenger on a new phone. */
async function openMessenger(username = 'noor', password?: string) {
  const phone = await stage.openPhone({ width: 360 });
  // The backup is opened with the password.
  await signIn(phone.page, username, password);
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

async function waitForBackup(page: Page) {
  await button(page, 'Settings').click();
  await button(page, /^Backup/).click();
  await page.getByText('Last backed up just now').waitFor();
}

test('who loses her phone has her saved people back on the next one', async () => {
  const { page } = await openMessenger();
  await savePerson(page, 'theo');
  await page.getByRole('dialog', { name: 'Your saved people are backed up' }).waitFor();
  await assertAccessible(page);
  await button(page, 'Got it').click();

  await waitForBackup(page);
  await assertAccessible(page);
  await button(page, /^Recovery phrase/).click();
  await button(page, 'I have written them down').click();
  await button(page, /^Recovery phrase.*Set/).click();
  await page.getByText(/^These words are new/).waitFor();

  const next = await openMessenger();
  await next.page.getByText('1 person is back').waitFor();
  await button(next.page, 'Open Messages').click();
  await next.page.getByText('Contacts', { exact: true }).click();
  await next.page.getByText('@theo').first().waitFor();
});

test('on a new phone the typed password opens the backup, after a change and after a restart', async () => {
  const { page } = await openMessenger();
  await savePerson(page, 'theo');
  await button(page, 'Got it').click();
  await waitForBackup(page);
  await page.context().close();
  const unlock = async (phone: Page, password: string) => {
    await button(phone, 'Enter my password').click();
    await field(phone, 'Password').fill(password);
    await button(phone, 'Unlock my people').click();
    await phone.getByText('1 person is back').waitFor();
    await button(phone, 'Open Messages').click();
  };

  const second = await stage.openPhone({ width: 360 });
  await signIn(second.page, 'noor');
  await tab(second.page, 'Apps').waitFor();
  await openRoute(second.page, 'ChangePassword');
  await field(second.page, 'Current password').fill(DEMO_PASSWORD);
  await field(second.page, 'New password').fill(NEW_PASSWORD);
  await field(second.page, 'Confirm new password').fill(NEW_PASSWORD);
  await button(second.page, 'Save new password').click();
  await second.page.getByText('Password updated.').waitFor();
  await openRoute(second.page, 'Launcher');
  await tab(second.page, 'Messages').click();
  await unlock(second.page, DEMO_PASSWORD);
  // The copy follows the new password at once.
  while ((await stage.countCalls('PUT', '/messenger/messages/backup')) < 2) await second.page.waitForTimeout(100);

  const third = await stage.openPhone({ width: 360 });
  await signIn(third.page, 'noor', NEW_PASSWORD);
  await tab(third.page, 'Apps').waitFor();
  await third.page.reload();
  await tab(third.page, 'Messages').click();
  await button(third.page, 'Start with nobody').click();
  await button(third.page, 'Settings').click();
  await button(third.page, /^Backup/).click();
  await third.page.getByRole('switch').click();
  await assertAccessible(third.page);
  await button(third.page, 'Unlock it first').click();
  await button(third.page, 'Start with nobody').click();
  await button(third.page, 'Settings').waitFor();
  await third.page.reload();
  await tab(third.page, 'Messages').click();
  await assertAccessible(third.page);
  await unlock(third.page, NEW_PASSWORD);
  await third.page.getByText('Contacts', { exact: true }).click();
  await third.page.getByText('@theo').first().waitFor();
});

test('a wipe says that the backup goes as well, deletes it, and the next saved person is asked about', async () => {
  const { page } = await openMessenger();
  await savePerson(page, 'theo');
  await button(page, 'Got it').click();
  await waitForBackup(page);
  await button(page, 'Back').click();
  await button(page, /^Wipe everything now/).click();
  await page.getByText('Your backup on our server').waitFor();
  await button(page, 'Press and hold to wipe').click({ delay: 1600 });
  while ((await stage.countCalls('DELETE', '/messenger/messages/backup')) === 0) await page.waitForTimeout(100);
  await button(page, 'Back').click();
  await savePerson(page, 'marisol');
  await button(page, 'Got it').click();
  await waitForBackup(page);
});

test('another device is let in by its code, gets the history, and is removed again', { timeout: 90_000 }, async () => {
  const { page } = await openMessenger('marisol');
  await button(page, 'Settings').waitFor();
  await button(page, 'Back to Kestrava').click();
  const { deviceId } = (await stage.control('linked-devices', { username: 'marisol' })) as { deviceId: string };
  const screen = async () => {
    const response = await fetch(`${stage.standIn.url}/control/linked-devices/${deviceId}`);
    return (await response.json()) as { code: string; historyEnded: boolean };
  };
  const question = page.getByRole('alertdialog', { name: /^Link a new device/ });
  await question.waitFor();
  // Both change their code every three minutes.
  const { code } = await screen();
  await question.getByText(`${code.slice(0, 3)} ${code.slice(3)}`).waitFor();
  await assertAccessible(page);
  // A tap in the question's first second lets nobody in.
  await page.waitForTimeout(1000);
  await button(page, 'Approve').click();
  while (!(await screen()).historyEnded) await page.waitForTimeout(200);

  await tab(page, 'Messages').click();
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
