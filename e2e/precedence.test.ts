import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { button, field, heading, openRoute, PIN, pressBack, putAway, setTestStage, tab } from './harness.ts';

const stage = setTestStage();

const cors = { 'access-control-allow-origin': '*' };

/** A phone with the app lock on. Its back end knows of an alarm of Theo's. */
async function openSubject(): Promise<Page> {
  const { page } = await stage.openPhoneOf('marisol', { pin: PIN });
  const alarm = { id: 'a1', state: 'active', owner_name: 'Theo', address: 'Quay Street', recipients: [] };
  await page.route(`${stage.standIn.url}/alarms/a1**`, (route) =>
    route.request().method() === 'OPTIONS' ? route.fallback() : route.fulfill({ headers: cors, json: { alarm } }),
  );
  return page;
}

const letAlarmCome = (page: Page) =>
  page.evaluate(() => window.phone.push({ type: 'alarm', alarm_id: 'a1', owner_name: 'Theo' }));

/** A finger can press it, whatever lies beneath. */
const isMet = (page: Page, name: string | RegExp) => button(page, name).last().click({ trial: true });
const alarmIsMet = (page: Page) => isMet(page, "I'm going");

async function hold(page: Page, name: string) {
  await page.getByRole('button', { name }).or(tab(page, name)).hover();
  await page.mouse.down();
  await page.waitForTimeout(2100);
  await page.mouse.up();
}

async function unlock(page: Page) {
  await heading(page, 'Enter your PIN').waitFor();
  await page.getByLabel('PIN').pressSequentially(PIN);
}

test("a colleague's alarm opens at once, or once she has left what must not be covered", async () => {
  const page = await openSubject();
  const back = () => pressBack(page);
  const fronts: [string, () => Promise<unknown>, (() => Promise<unknown>)?][] = [
    ['the messenger', () => tab(page, 'Messages').click()],
    [
      'the page on which a PIN is set',
      async () => {
        await openRoute(page, 'Security');
        await button(page, /PIN/).click();
      },
    ],
    ['the 999 card', () => openRoute(page, 'NineNineNine'), back],
    ['the crisis card', () => openRoute(page, 'TheCode', { crisis: '' }), back],
    ['her own alarm', () => hold(page, 'Shout'), () => hold(page, "Hold to cancel · I'm safe")],
    ['the lock', () => putAway(page, 3), () => unlock(page)],
  ];
  for (const [name, putInFront, leave] of fronts) {
    await putInFront();
    await page.waitForTimeout(500);
    await letAlarmCome(page);
    if (leave) {
      await page.waitForTimeout(1000);
      assert.equal(await button(page, "I'm going").count(), 0, name);
      await leave();
    }
    await alarmIsMet(page);
    await back();
    await openRoute(page, 'Launcher');
    await isMet(page, /^Caveo/);
  }
});

test('a call rings and opens during her own alarm; a colleague’s alarm opens over it once it is taken', async () => {
  const page = await openSubject();
  const { page: noor } = await stage.openPhoneOf('noor');
  // Marisol's alarm would take her from the conversation.
  await noor.route('**/push/listen**', (route) => route.abort());
  await noor.reload();
  await tab(page, 'Messages').click();
  await tab(noor, 'Messages').click();
  await button(noor, 'New').click();
  await button(noor, 'Enter a handle').click();
  await field(noor, 'exact handle').fill('marisol');
  await noor.keyboard.press('Enter');
  await button(noor, 'Message them').click();
  await field(noor, /^Message/)
    .last()
    .fill('Hello');
  await button(noor, 'Send').click();
  await button(page, 'Accept, @noor').click();
  await pressBack(page);
  await tab(page, 'Apps').click();

  await hold(page, 'Shout');
  await heading(page, 'Alert sent').waitFor();
  await button(noor, 'Voice call').click();
  await isMet(page, 'Decline');
  await letAlarmCome(page);
  await page.waitForTimeout(1000);
  assert.equal(await button(page, "I'm going").count(), 0);
  await button(page, 'Accept').last().click();
  await alarmIsMet(page);

  // The line above the page leads back to the call, and what that covers is there again after it.
  await button(page, /^\d+:\d\d$/).click();
  await button(page, 'End').last().click();
  await alarmIsMet(page);
  await pressBack(page);
  await heading(page, 'Alert sent').waitFor();

  // Behind the lock it rings by a notification.
  await putAway(page, 3);
  await button(noor, 'Voice call').click();
  await page.waitForFunction(() => window.phone.calls.some(({ method }) => method === 'showIncomingCall'));
});
