import assert from 'node:assert/strict';
import { test } from 'node:test';
import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { openRoute, setTestStage, tab } from '../harness.ts';

const stage = setTestStage();

const HOLD = 2100;
const TAP = 200;

/** What a finger touches, for how long, and when the app does nothing but compute: from and until, after the touch. */
const cases = [
  { on: 'the bar', touchMs: HOLD, busy: [-600, 600], raises: true },
  { on: 'the bar', touchMs: HOLD, busy: [400, 1600], raises: true },
  { on: 'the bar', touchMs: HOLD, busy: [1500, 2700], raises: true },
  { on: 'the bar', touchMs: TAP, busy: [-100, 3000], raises: false },
  { on: 'the bar', touchMs: TAP, busy: [100, 3100], raises: false },
  { on: 'AlarmPress', touchMs: HOLD, busy: [-600, 2700], raises: true },
  { on: 'AlarmPress', touchMs: TAP, busy: [100, 3100], raises: false },
] as const;

test('however busy the app is, a hold raises the alarm and a tap does not', async () => {
  const outcomes = await Promise.all(cases.map(async (each) => ({ ...each, raises: await isRaisedBy(each) })));
  assert.deepEqual(outcomes, cases);
});

async function isRaisedBy({ on, touchMs, busy: [from, until] }: (typeof cases)[number]) {
  const { page, context } = await stage.openPhoneOf('imani');
  let isRaised = false;
  // The alarm stays on this phone: it must not open on the others.
  await context.route(/\/alarms$/, (route) => {
    isRaised ||= route.request().method() === 'POST';
    return route.abort();
  });
  if (on === 'AlarmPress') await openRoute(page, 'AlarmPress');
  const target = on === 'the bar' ? tab(page, 'Shout') : page.getByText('Hold', { exact: true });
  // The page has come to rest.
  await wait(1000);
  const place = await target.boundingBox();
  assert(place);
  const devtools = await context.newCDPSession(page);
  const send = (type: 'touchStart' | 'touchEnd') => {
    const touchPoints = type === 'touchStart' ? [{ x: place.x + 20, y: place.y + 20 }] : [];
    // Answered only when the busy page has taken it.
    return devtools.send('Input.dispatchTouchEvent', { type, touchPoints });
  };
  const lead = 700;
  await keepBusy(page, lead + from, until - from);
  await wait(lead);
  const down = send('touchStart');
  await wait(touchMs);
  await Promise.all([down, send('touchEnd')]);
  await wait(Math.max(0, until - touchMs) + 500);
  await context.close();
  return isRaised;
}

/** The page computes for so long, and handles nothing meanwhile. */
const keepBusy = (page: Page, afterMs: number, forMs: number) =>
  page.evaluate(
    ([start, duration]) => {
      setTimeout(() => {
        const end = performance.now() + duration;
        while (performance.now() < end);
      }, start);
    },
    [afterMs, forMs] as const,
  );
