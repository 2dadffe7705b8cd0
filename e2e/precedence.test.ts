import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Locator, Page, Route } from 'playwright-core';
import { type COMERS, type FRONTS, PAIRS } from '../src/navigation/testing/precedenceTable.ts';
import {
  button,
  field,
  heading,
  openRoute,
  type Phone,
  PIN,
  pressBack,
  putAway,
  setTestStage,
  tab,
} from './harness.ts';

const stage = setTestStage();

/** A phone whose back end answers as the walk needs it. */
interface Subject extends Phone {
  answers: { isUpdateForced: boolean; hasCheckin: boolean; isTokenOld: boolean };
}

const cors = { 'access-control-allow-origin': '*' };
const near = (minutes: number) => new Date(Date.now() + minutes * 60_000).toISOString();
const OWNERS: Record<string, string | undefined> = { a1: 'Noor', a2: 'Marisol', a3: 'Ploy' };
const alarmOf = (id: string) => ({
  id,
  state: 'active',
  owner_name: OWNERS[id],
  address: 'Quay Street',
  recipients: [],
});
const checkin = () => ({ id: 'c1', state: 'running', started_at: near(-55), due_at: near(5), now: near(0) });

function answer({ answers }: Subject, route: Route) {
  const { pathname } = new URL(route.request().url());
  const json = (body: object, status = 200) => route.fulfill({ status, headers: cors, json: body });
  if (route.request().method() === 'OPTIONS') return route.fallback();
  if (answers.isTokenOld && /current$/.test(pathname)) {
    answers.isTokenOld = false;
    return json({ error: { code: 'TOKEN_EXPIRED', message: 'Please renew your token.' } }, 401);
  }
  if (answers.isUpdateForced && /app-version/.test(pathname))
    return json({ versionCode: 99999, minSupportedCode: 99999 });
  // Her own alarm's id may begin like these.
  const [, alarmId = ''] = /^\/alarms\/(a\d)(?:\/|$)/.exec(pathname) ?? [];
  if (alarmId) return json({ alarm: alarmOf(alarmId) });
  if (/\/checkin\/sessions\/current$/.test(pathname)) return json({ session: answers.hasCheckin ? checkin() : null });
  return route.fallback();
}

const push = (page: Page, data: Record<string, string>, opened = false) =>
  page.evaluate(([pushed, isOpened]) => window.phone.push(pushed, { opened: isOpened }), [data, opened] as const);
const emit = (page: Page, action: string) =>
  page.evaluate((pressed) => window.phone.emit('MessagesCallEvent', { cid: 'c1', action: pressed }), action);

async function forceUpdate({ page, answers }: Subject) {
  answers.isUpdateForced = true;
  await putAway(page);
}
async function renewToken({ page, answers }: Subject) {
  answers.isTokenOld = true;
  await push(page, { type: 'alarm_update' });
}
const lock = ({ page }: Subject) => putAway(page, 3);
const invitation = { type: 'circle_invite' };
const alarmPush = { type: 'alarm', alarm_id: 'a1', owner_name: 'Noor' };

const PUT_IN_FRONT: Record<keyof typeof FRONTS, (subject: Subject) => Promise<unknown>> = {
  page: ({ page }) => openRoute(page, 'Account'),
  async pinSetUp({ page }) {
    await openRoute(page, 'Security');
    await button(page, /PIN/).click();
  },
  async call({ page }) {
    await emit(page, 'open');
    await settle(page);
    await page
      .getByPlaceholder('Search')
      .or(page.getByRole('tab', { name: 'Messages' }))
      .first()
      .waitFor();
    await until(page, async () => {
      await emit(page, 'accept');
      return button(page, 'End').count();
    });
  },
  safety: ({ page }) => openRoute(page, 'NineNineNine'),
  update: forceUpdate,
  renewalLock: renewToken,
  lock,
};

const LET_COME: Record<keyof typeof COMERS, (subject: Subject) => Promise<unknown>> = {
  alarm: ({ page }) => push(page, alarmPush),
  async nudge({ page, answers }) {
    answers.hasCheckin = true;
    await push(page, { type: 'nudge' });
  },
  call: async () => {},
  invitation: ({ page }) => push(page, invitation),
  tappedAlarm: ({ page }) => push(page, alarmPush, true),
  tappedPage: ({ page }) => push(page, invitation, true),
  update: forceUpdate,
  renewalLock: renewToken,
  lock,
};

/** Something on each page that a finger can meet. */
const SIGNS: Record<keyof typeof FRONTS | keyof typeof COMERS, (page: Page) => Locator> = {
  page: (page) => button(page, 'Log out'),
  pinSetUp: (page) => heading(page, 'Set a PIN'),
  call: (page) => button(page.getByRole('dialog'), /^(End|Decline)$/),
  safety: (page) => button(page, 'Call 999 now'),
  update: (page) => button(page, 'Update now'),
  renewalLock: (page) => heading(page, 'Enter your PIN'),
  lock: (page) => heading(page, 'Enter your PIN'),
  alarm: (page) => heading(page, 'Noor'),
  tappedAlarm: (page) => heading(page, 'Noor'),
  nudge: (page) => heading(page, 'Time is nearly up'),
  invitation: (page) => page.getByPlaceholder('Their username'),
  tappedPage: (page) => page.getByPlaceholder('Their username'),
};

/** Lets time pass on the phone, and its calls be answered. */
async function settle(page: Page) {
  for (let turn = 0; turn < 4; turn += 1) {
    await page.clock.runFor(500);
    await page.waitForTimeout(20);
  }
}

/** Lets time pass until this holds. */
async function until(page: Page, holds: () => Promise<unknown>) {
  for (let turn = 0; !(await holds()); turn += 1) {
    assert(turn < 60, `${holds} does not come to hold`);
    await settle(page);
  }
}

async function start(subject: Subject) {
  subject.answers = { isUpdateForced: false, hasCheckin: false, isTokenOld: false };
  await subject.page.reload();
  const pin = subject.page.getByLabel('PIN');
  await until(subject.page, async () => {
    if (await pin.count()) await pin.pressSequentially(PIN).catch(() => {});
    return subject.page.getByRole('tab').count();
  });
  await settle(subject.page);
}

async function meetsNow(page: Page, thing: keyof typeof SIGNS): Promise<boolean> {
  const sign = SIGNS[thing](page).last();
  if (!(await sign.count())) return false;
  return sign.hover({ trial: true, timeout: 300 }).then(
    () => true,
    () => false,
  );
}

/** The same, now or soon. */
async function meets(page: Page, thing: keyof typeof SIGNS): Promise<boolean> {
  for (let turn = 0; turn < 12; turn += 1) {
    if (await meetsNow(page, thing)) return true;
    // A busy machine takes its time to answer the phone's calls.
    await page.waitForTimeout(150);
    await settle(page);
  }
  return false;
}

async function openSubject(): Promise<Subject> {
  const phone = await stage.openPhone({ signedInAs: { username: 'theo', pin: PIN }, hasTestClock: true });
  const subject: Subject = { ...phone, answers: { isUpdateForced: false, hasCheckin: false, isTokenOld: false } };
  await phone.context.route(`${stage.standIn.url}/**`, (route) => answer(subject, route));
  return subject;
}

async function hold(target: Locator) {
  const page = target.page();
  await until(page, () => target.count());
  await target.hover();
  await page.mouse.down();
  await page.clock.runFor(2100);
  await page.mouse.up();
  await settle(page);
}

/** Lets it come over everything in turn, and tells where the order was another one. */
async function walk(comes: keyof typeof COMERS, subject: Subject, letCome = LET_COME[comes]): Promise<string[]> {
  const faults: string[] = [];
  const { page } = subject;
  for (const [, inFront, does] of PAIRS.filter((pair) => pair[0] === comes)) {
    await start(subject);
    await PUT_IN_FRONT[inFront](subject);
    const wasInFront = await meets(page, inFront);
    await letCome(subject);
    await settle(page);
    const isMet = await meets(page, does === 'opens' ? comes : inFront);
    if (!wasInFront || !isMet) faults.push(`${comes} over ${inFront}: ${wasInFront ? does : 'was not in front'}`);
  }
  return faults;
}

test('a finger meets what the order of precedence has in front', async () => {
  const comers = [...new Set(PAIRS.map(([comes]) => comes))].filter((comes) => comes !== 'call');
  const faults: string[] = [];
  async function walkOn() {
    for (let comes = comers.shift(); comes; comes = comers.shift()) {
      const subject = await openSubject();
      faults.push(...(await walk(comes, subject)));
      await subject.context.close();
    }
  }
  await Promise.all([walkOn(), walkOn(), walkOn(), walkOn()]);
  assert.deepEqual(faults, []);
});

test('what was covered is there again, and what she has opened herself leads home', async () => {
  const subject = await openSubject();
  const { page } = subject;
  const isMet = async (thing: keyof typeof SIGNS) => assert(await meets(page, thing), thing);
  const inMessenger = () => button(page, 'New').hover({ trial: true });
  const letAlarmCome = async () => {
    await push(page, alarmPush);
    await isMet('alarm');
  };
  await start(subject);
  await tab(page, 'Messages').click();
  await inMessenger();

  await letAlarmCome();
  await pressBack(page);
  await inMessenger();

  // A message is read over the alarm's page: leaving the messenger does not cost her that page.
  await letAlarmCome();
  await push(page, { event_type: 'messages.new_message', thread_id: 'u-noor' }, true);
  await until(page, () => button(page, 'New').isVisible());
  await pressBack(page);
  await isMet('alarm');
  await pressBack(page);

  await PUT_IN_FRONT.call(subject);
  await letAlarmCome();
  await pressBack(page);
  await isMet('call');
  await button(page, 'End').click();

  // Her own alarm, raised over the messenger, leads to the launcher when it is over.
  await settle(page);
  await tab(page, 'Messages').click();
  await inMessenger();
  await hold(tab(page, 'Shout'));
  await hold(button(page, "Hold to cancel · I'm safe"));
  await until(page, () => tab(page, 'Apps').count());
  assert.equal(await tab(page, 'Apps').getAttribute('aria-selected'), 'true');
});

test('three colleagues in danger, an update, a renewed token and the lock: each of them is found', async () => {
  const subject = await openSubject();
  const { page } = subject;
  await start(subject);
  const shows = (name: string) => until(page, () => heading(page, name).last().isVisible());
  for (const [id, name = ''] of Object.entries(OWNERS))
    await push(page, { type: 'alarm', alarm_id: id, owner_name: name });
  await shows('Noor');
  await forceUpdate(subject);
  await renewToken(subject);
  await settle(page);
  await shows('Noor');
  subject.answers.isUpdateForced = false;
  await lock(subject);
  await until(page, () => page.getByLabel('PIN').count());
  await page.getByLabel('PIN').pressSequentially(PIN);
  for (const name of ['Noor', 'Marisol', 'Ploy']) {
    await shows(name);
    // The back button, too, does nothing for a second.
    await settle(page);
    await pressBack(page);
  }
  await until(page, () => tab(page, 'Apps').count());
});

test('a call comes over what may wait, and rings by a notification where it has to', async () => {
  const caller = await stage.openPhoneOf('noor');
  const noor = caller.page;
  const subject = await openSubject();
  const { page } = subject;
  await start(subject);
  await tab(page, 'Messages').click();
  await tab(noor, 'Messages').click();
  await button(noor, 'New').click();
  await button(noor, 'Enter a handle').click();
  await field(noor, 'exact handle').fill('theo');
  await noor.keyboard.press('Enter');
  await button(noor, 'Message them').click();
  await field(noor, /^Message/)
    .last()
    .fill('Hello');
  await button(noor, 'Send').click();
  await until(page, () => button(page, 'Accept').count());
  await button(page, 'Accept').click();
  await settle(page);

  const faults = await walk('call', subject, async () => {
    const cancel = button(noor, 'Cancel');
    if (await cancel.count()) await cancel.click();
    await button(noor, 'Voice call').click();
    await settle(page);
  });
  assert.deepEqual(faults, []);
  // The lock is in front at the end.
  const hasRung = () => page.evaluate(() => window.phone.calls.some(({ method }) => method === 'showIncomingCall'));
  await until(page, () => hasRung());
});
