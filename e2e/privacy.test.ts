import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page, Request } from 'playwright-core';
import type { PhoneStorage } from '../demo/page/writeStorage.ts';
import { FILES, type Owner, SECRETS, VALUES } from '../src/platform/kept.ts';
import { oneOfEach } from '../src/testing/oneOfEach.ts';
import {
  button,
  everythingKept,
  heading,
  openRoute,
  pressBack,
  putAway,
  setTestStage,
  signIn,
  tab,
} from './harness.ts';

const stage = setTestStage();

test('after a day of use and a sign-out the phone knows no number, name, address or text', async () => {
  const colleague = await stage.openPhone();
  await signIn(colleague.page, 'noor');
  await tab(colleague.page, 'Messages').click();
  await colleague.page.getByText('Show my code').waitFor();

  const { page } = await stage.openPhone();
  const calls: Request[] = [];
  page.on('request', (request) => {
    if (request.url().startsWith(stage.standIn.url) && request.resourceType() === 'fetch') calls.push(request);
  });
  const press = (name: string | RegExp) => button(page, name).click();

  await signIn(page, 'marisol');
  await press(/^Caveo/);
  await press('I understand');
  await page.getByPlaceholder('+44 7700 900000').fill('07700 900123');
  await press('Search phone');
  await page.getByText('High risk: do not engage').waitFor();

  await openRoute(page, 'CaveoShareResult', { sharedText: 'Meet me, 07700 900456' });
  await page.getByText('07700 900456').first().waitFor();

  await openRoute(page, 'CheckinLog');
  await page.getByLabel('Who').first().fill('Terrence Oakley');
  await page.getByLabel('Where').first().fill('14 Larkspur Gardens');
  const start = await button(page, /^Hold to start/).boundingBox();
  assert(start);
  await page.mouse.move(start.x + start.width / 2, start.y + start.height / 2);
  await page.mouse.down();
  await heading(page, 'Checking in').waitFor();
  await page.mouse.up();

  await press('Back to Kestrava');
  await tab(page, 'Messages').click();
  await press('Find someone by handle');
  await page.getByPlaceholder('exact handle').fill('noor');
  await page.keyboard.press('Enter');
  await press('Message them');
  await page.getByPlaceholder('Message', { exact: true }).fill('He said his name is Terrence');
  await page.keyboard.press('Enter');
  await page.getByText('Delivered').waitFor();

  const during = await everythingKept(page);
  assert.match(during, /07700 ?900123/, 'the search history is what this test would find');

  await pressBack(page);
  await pressBack(page);
  await tab(page, 'Account').click();
  await press('Log out');
  await button(page, 'I confirm and accept').waitFor();
  await page.waitForTimeout(1000);

  // The ids of the demo people hold their names; others are random.
  const kept = (await everythingKept(page)).toLowerCase().replace(/u-[a-z]+/g, 'id');
  const hers = ['900123', '900456', 'terrence', 'larkspur', 'marisol', 'noor', 'example.com', 'meet me'];
  assert.deepEqual(
    hers.filter((text) => kept.includes(text)),
    [],
  );

  // The browser sends this with calls whose answers it keeps nowhere.
  const cached = await Promise.all(
    calls.map(async (call) => (await call.allHeaders())['cache-control'] !== 'no-cache' && call.url()),
  );
  assert.deepEqual(cached.filter(Boolean), []);
});

/** One value for each row of the lists. */
function fillFor(username: string) {
  const userId = `u-${username}`;
  const owners = new Map<string, Owner>();
  const fill = (rows: Parameters<typeof oneOfEach>[0], value: unknown) => {
    const names = oneOfEach(rows, userId);
    for (const [name, owner] of names) owners.set(name, owner);
    return Object.fromEntries(names.map(([name]) => [name, value]));
  };
  const holds: PhoneStorage = {
    'kestrava values': { ...fill(VALUES, '1'), caveo_user: JSON.stringify({ id: userId }) },
    'kestrava-credentials entries': fill(SECRETS, { username: 'test', password: '1', biometric: false }),
    'kestrava-files files': fill(FILES, new Uint8Array(1)),
  };
  return { holds, owners };
}

interface Ending {
  who: string;
  kept: Owner[];
  /** How the app finds the phone: with a session that the back end has ended, or in the middle of a wipe. */
  start?: 'refused' | 'wiping';
  end?(page: Page): Promise<unknown>;
}

async function restart(page: Page) {
  await page.goto('about:blank');
  await page.goto(stage.pageUrl);
}

async function logOut(page: Page) {
  await tab(page, 'Account').click();
  await button(page, 'Log out').click();
}

const ENDINGS: Record<string, Ending> = {
  'she signs out': { who: 'marisol', kept: ['account', 'messages'], end: logOut },
  'she signs out, and the app is ended': {
    who: 'noor',
    kept: ['account', 'messages'],
    async end(page) {
      await logOut(page);
      while ((await everythingKept(page)).includes('caveo_session')) await page.waitForTimeout(10);
      await restart(page);
      // The next user accepts it anew.
      await button(page, 'I confirm and accept').waitFor();
    },
  },
  'she is signed out from another phone': {
    who: 'marisol',
    kept: ['account', 'messages'],
    async end(page) {
      const headers = { 'access-control-allow-origin': '*' };
      const json = { error: { code: 'SESSION_INVALID', message: 'Signed out.' } };
      await page.route('**/users/me', (route) => route.fulfill({ status: 401, headers, json }));
      // On a busy machine the page may still be starting.
      while (await tab(page, 'Account').isVisible()) {
        await putAway(page);
        await page.waitForTimeout(300);
      }
    },
  },
  'she was signed out from another phone while the app was closed': {
    who: 'theo',
    kept: ['account', 'messages'],
    start: 'refused',
  },
  'the app was ended while it wiped her messages, and later she signs out': {
    who: 'theo',
    kept: ['account'],
    start: 'wiping',
    end: logOut,
  },
  'she deletes her account, and the app is ended': {
    who: 'imani',
    kept: [],
    async end(page) {
      await tab(page, 'Account').click();
      await button(page, 'Delete my account').click();
      await button(page, 'Delete account').click();
      // The mark with which the next start erases everything.
      while (!(await everythingKept(page)).includes('"deletion.')) await page.waitForTimeout(10);
      await restart(page);
    },
  },
};

test('whatever ends a session, an account or the messages, only what may stay is left', async () => {
  const play = async ({ who, kept, start, end }: Ending) => {
    const { holds, owners } = fillFor(who);
    if (start === 'wiping') Object.assign(holds['kestrava values'] ?? {}, { [`wipeUnfinished.u-${who}`]: 'true' });
    const { page } = start === 'refused' ? await stage.openPhone({ holds }) : await stage.openPhoneOf(who, { holds });
    await end?.(page);
    await button(page, /^(Log in|I confirm and accept)$/).waitFor();
    await page.waitForTimeout(500);
    const left = await everythingKept(page);
    const names = (isThere: (name: string, owner: Owner) => boolean) =>
      [...owners].flatMap(([name, owner]) => (owner !== 'phone' && isThere(name, owner) ? [name] : []));
    return {
      left: names((name) => left.includes(JSON.stringify(name))),
      mayStay: names((_, owner) => kept.includes(owner)),
    };
  };
  const results = await Promise.all(Object.values(ENDINGS).map(play));
  for (const [index, ending] of Object.keys(ENDINGS).entries()) {
    assert.deepEqual(results[index]?.left, results[index]?.mayStay, ending);
  }
});
