import { settle } from '#/api/outcome';
import { getAlarm, raiseAlarm, standDownAlarm } from './alarm/client';
import { ownAlarm } from './alarm/ownAlarm';
import { type CheckinSession, extendCheckin, markCheckinSafe } from './checkin/client';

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

test.each([standDownAlarm, markCheckinSafe])(
  'an end without an answer is not sent again after the next raise: %p',
  async (end) => {
    fetch.mockClear().mockReturnValue(new Promise(() => {}));
    const sent = end('t', 'a1', ownAlarm.untilNextRaise()).send();
    ownAlarm.apply({ t: 'raiseBegins', at: Date.now() });
    await expect(sent).rejects.toThrow();
    expect(fetch).toHaveBeenCalledTimes(1);
  },
);

test('a raise whose second copy is refused is out', async () => {
  const refusal = { error: { code: 'ALREADY_RAISED', message: 'One is active.' } };
  const time = new Date().toISOString();
  const alarm = { id: 'a1', state: 'active', raised_at: time, now: time };
  fetch.mockImplementation(async (_, request) =>
    request?.method === 'POST' ? Response.json(refusal, { status: 409 }) : Response.json({ alarm }),
  );
  expect(await settle(raiseAlarm('t'))).toMatchObject({ end: 'done', answer: { id: 'a1' } });
});
