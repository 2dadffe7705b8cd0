import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { button, field, heading, openRoute, type Phone, PIN, pressBack, putAway, setTestStage, tab } from './harness.ts';

const stage = setTestStage();

const cors = { 'access-control-allow-origin': '*' };
const noorsAlarm = { type: 'alarm', alarm_id: 'a1', owner_name: 'Noor' };

/** A phone with the app lock on, whose back end knows of Noor's alarm. */
async function openSubject(username = 'marisol'): Promise<Phone> {
  const phone = await stage.openPhoneOf(username, { pin: PIN });
  const alarm = { id: 'a1', state: 'active', owner_name: 'Noor', address: 'Quay Street', recipients: [] };
  await phone.context.route(`${stage.standIn.url}/alarms/a1**`, (route) =>
    route.request().method() === 'OPTIONS' ? route.fallback() : route.fulfill({ headers: cors, json: { alarm } }),
  );
  return phone;
}

/** A finger meets this, whatever else the page still holds. */
const isMet = (page: Page, name: string | RegExp) =>
  button(page, name).last().click({ trial: true });
const noorIsMet = (page: Page) => isMet(page, "I'm going");
const push = (page: Page, data: object, opened = false) =>
  page.evaluate(([pushed, isOpened]) => window.phone.push(pushed as Record<string, string>, { opened: isOpened }), [data, opened] as const);

async function hold(page: Page, name: string | RegExp) {
  await page.getByRole(name === 'Shout' ? 'tab' : 'button', { name, exact: true }).hover();
  await page.mouse.down();
  await page.waitForTimeout(2100);
  await page.mouse.up();
}

async function unlock(page: Page) {
  await heading(page, 'Enter your PIN').waitFor();
  await page.getByLabel('PIN').pressSequentially(PIN);
}
