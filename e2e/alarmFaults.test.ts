import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page, Route } from 'playwright-core';
import { DEMO_PASSWORD } from '../standin/seed.ts';
import { button, openRoute, type Phone, PIN, pressBack, putAway, setTestStage, tab } from './harness.ts';

const stage = setTestStage();

/** One phone in the test, with the faults between it and the back end. */
interface Subject {
  username: string;
  phone: Phone;
  /** Answers a call in the back end's place, or lets it pass. */
  intercept: ((route: Route) => unknown) | null;
}

const cors = { 'access-control-allow-origin': '*' };
const webPage = (status: number) => (route: Route) =>
  route.fulfill({ status, headers: cors, contentType: 'text/html', body: '<html><body>Sign in to the hotel</body>' });
const refusal = (code: string) => (route: Route) =>
  route.fulfill({ status: 401, headers: cors, json: { error: { code, message: 'Refused' } } });
const isRaise = (route: Route) => /\/alarms$/.test(route.request().url());

/** Everything that may disturb an alarm, at any moment. */
const DISTURBANCES: Record<string, (subject: Subject) => unknown> = {
  'pushes arrive': async ({ username }) => {
    for (const data of [{ type: 'alarm', alarm_id: 'other' }, { type: 'circle_invite' }, { type: 'nudge' }])
      await stage.control('push', { username, data });
  },
  'the session is renewed and locks the app': async ({ username }) => {
    await stage.control('expire-tokens', { username });
    // The launcher asks for the state of the alarm, and so renews the session at once.
    await stage.control('push', { username, data: { type: 'alarm_update' } });
  },
  'an update is forced': async (subject) => {
    subject.intercept = (route) =>
      /app-version/.test(route.request().url())
        ? route.fulfill({ headers: cors, json: { versionCode: 99999, minSupportedCode: 99999 } })
        : route.fallback();
    await putAway(subject.phone.page);
  },
  'the session ends': async (subject) => {
    subject.intercept = refusal('SESSION_INVALID');
    await stage.control('push', { username: subject.username, data: { type: 'alarm_update' } });
  },
  'the raise is refused': (subject) => {
    subject.intercept = (route) => (isRaise(route) ? refusal('TOKEN_EXPIRED')(route) : route.fallback());
  },
  'a proxy refuses every call': (subject) => {
    subject.intercept = webPage(403);
  },
  'a proxy answers every call': (subject) => {
    subject.intercept = webPage(200);
  },
  'the line breaks': (subject) => {
    subject.intercept = (route) => route.abort();
  },
  'the line never answers': (subject) => {
    subject.intercept = () => {};
  },
  'only the answer gets lost': (subject) => {
    subject.intercept = async (route) => {
      if (!isRaise(route)) return route.fallback();
      await route.fetch();
      await route.abort();
    };
  },
};

const MOMENTS = ['before a hold', 'during a hold', 'after a hold', 'during a countdown', 'after a countdown'];

async function openSubject(username: string): Promise<Subject> {
  const phone = await stage.openPhone({ signedInAs: { username, pin: PIN }, hasTestClock: true });
  const subject: Subject = { username, phone, intercept: null };
  const { context, page } = phone;
  await context.route(`${stage.standIn.url}/**`, (route) => (subject.intercept ?? ((r) => r.fallback()))(route));
  while (!(await page.getByRole('tab').count())) await goOn(page);
  // From here on time passes only when the test lets it, however busy the machine is.
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 60_000));
  return subject;
}

/** Lets some time pass on the phone, and unlocks the app where it is locked. */
async function goOn(page: Page, ms = 1000) {
  await page.clock.runFor(ms);
  await page.waitForTimeout(20);
  const pin = page.getByLabel('PIN');
  if (await pin.count()) await pin.pressSequentially(PIN).catch(() => {});
}

/** Leaves every page that has opened. False without a session, when none of them leads to the launcher. */
async function returnToLauncher(subject: Subject) {
  const { page } = subject.phone;
  subject.intercept = null;
  await putAway(page);
  for (let turn = 0; turn < 15; turn += 1) {
    await goOn(page);
    if (await page.getByRole('tab').count()) return true;
    const leave = button(page, 'Back to home').filter({ visible: true });
    if (await leave.count()) {
      // What has come by itself takes no touch for a second.
      await page.clock.runFor(1000);
      // A page that waited for this one to be over may take its place meanwhile.
      await leave.click({ timeout: 1000 }).catch(() => {});
    } else await pressBack(page);
  }
  return false;
}

/** False where a gate had taken the tab bar away before the finger came down. */
async function raise({ phone: { page } }: Subject, moment: string, disturb: () => unknown): Promise<boolean> {
  if (moment.endsWith('countdown')) {
    await openRoute(page, 'AlarmCountdown');
    await page.clock.runFor(1500);
    if (moment === 'during a countdown') await disturb();
    await page.clock.runFor(1600);
    if (moment === 'after a countdown') await disturb();
    return true;
  }
  const bar = await tab(page, 'Shout').boundingBox();
  assert(bar);
  if (moment === 'before a hold') {
    await disturb();
    await page.clock.runFor(200);
  }
  await page.mouse.move(bar.x + 20, bar.y + 20);
  await page.evaluate(() => {
    addEventListener('pointerdown', ({ target }) => target instanceof Element && target.setAttribute('data-held', ''), {
      once: true,
      capture: true,
    });
  });
  await page.mouse.down();
  if (!(await page.locator('[role=tablist] [data-held]').count())) {
    await page.mouse.up();
    return false;
  }
  await page.clock.runFor(1000);
  if (moment === 'during a hold') await disturb();
  await page.clock.runFor(1050);
  if (moment === 'after a hold') await disturb();
  await page.mouse.up();
  return true;
}

const OUTCOMES = {
  out: /^(Alert sent|No one could be reached|Your alarm is active\.)$/,
  notOut: /^Your alarm reached no\sone\.$/,
  emergency: /^Call 999 now$/,
};
type Outcome = keyof typeof OUTCOMES;

async function sayOf(page: Page): Promise<Outcome | undefined> {
  const says = Object.entries(OUTCOMES).map(async ([outcome, text]) =>
    (await page.getByText(text).filter({ visible: true }).count()) ? (outcome as Outcome) : undefined,
  );
  return (await Promise.all(says)).find((outcome) => outcome);
}

/** What the page in front says of the alarm, and still says 20 seconds later. */
async function outcomeOf({ phone: { page } }: Subject): Promise<Outcome | 'nothing'> {
  for (let turn = 0; turn < 40 && !(await sayOf(page)); turn += 1) await goOn(page);
  for (let turn = 0; turn < 4; turn += 1) await goOn(page, 5000);
  return (await sayOf(page)) ?? 'nothing';
}

async function callAs(token: string, method: string, path: string) {
  const headers = { authorization: `Bearer ${token}`, 'content-type': 'application/json' };
  const response = await fetch(stage.standIn.url + path, { method, headers, ...(method === 'POST' && { body: '{}' }) });
  return response.status === 204 ? null : response.json();
}

async function tokenOf(username: string) {
  const response = await fetch(`${stage.standIn.url}/auth/login`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify({ email: `${username}@example.com`, password: DEMO_PASSWORD }),
  });
  return ((await response.json()) as { accessToken: string }).accessToken;
}

test('whatever comes at whatever moment, the alarm is out or the page says that it is not', async () => {
  const faults: string[] = [];
  let raises = 0;
  const waiting = Object.entries(DISTURBANCES);

  async function tryAll(username: string) {
    let subject: Subject | null = null;
    for (let next = waiting.shift(); next; next = waiting.shift()) {
      const [name, disturb] = next;
      for (const moment of MOMENTS) {
        const current: Subject = subject ?? (await openSubject(username));
        const hasRaised = await raise(current, moment, () => disturb(current));
        if (hasRaised) raises += 1;
        const outcome = await outcomeOf(current);
        const token = await tokenOf(username);
        const { alarm } = (await callAs(token, 'GET', '/alarms/current')) as { alarm: { id: string } | null };
        const isTrue = outcome === 'out' ? alarm !== null : outcome !== 'nothing';
        if (!isTrue && hasRaised)
          faults.push(`${name} ${moment}: ${outcome}, and ${alarm ? 'an alarm' : 'no alarm'} is out`);

        if (alarm) await callAs(token, 'POST', `/alarms/${alarm.id}/stand-down`);
        subject = outcome !== 'emergency' && (await returnToLauncher(current)) ? current : null;
        if (!subject) await current.phone.context.close();
      }
    }
    // The faults leave errors behind, which are none of the app's.
    await subject?.phone.context.close();
  }
  await Promise.all(['imani', 'ploy', 'theo'].map(tryAll));
  assert.deepEqual(faults, []);
  assert(raises > 40, `only ${raises} alarms were raised`);
});
