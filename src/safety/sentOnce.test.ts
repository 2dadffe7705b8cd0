import { getAlarm, raiseAlarm, standDownAlarm } from './alarm/client';
import { ownAlarm } from './alarm/ownAlarm';
import { type CheckinSession, endCheckin, extendCheckin } from './checkin/client';

const fetch = jest.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('null'));
const checkin = { id: 'c1' } as CheckinSession;

test.each([
  ['"+15 min"', true, () => extendCheckin('t', checkin, 15).send()],
  ['the raise, since two alarms are one', false, () => raiseAlarm('t').send()],
  ['an end that may come twice', false, () => standDownAlarm('t', 'a1').send()],
  ['a look', false, () => getAlarm('t', 'a1')],
])('%s: the phone is told to send it only once: %s', async (_, isOnce, call) => {
  await Promise.allSettled([call()]);
  expect(new Headers(fetch.mock.lastCall?.[1]?.headers).has('Kestrava-Send-Once')).toBe(isOnce);
});

test.each([standDownAlarm, endCheckin])(
  'an end without an answer is not sent again after the next raise: %p',
  async (end) => {
    fetch.mockClear().mockReturnValue(new Promise(() => {}));
    const sent = end('t', 'a1', ownAlarm.untilNextRaise()).send();
    ownAlarm.raiseBegins();
    await expect(sent).rejects.toThrow();
    expect(fetch).toHaveBeenCalledTimes(1);
  },
);
