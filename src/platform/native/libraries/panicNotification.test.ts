import { playNotifications } from '#/testing/nativeNotifications';

const phone = playNotifications();
const { panicNotification } = require('./panicNotification') as typeof import('./panicNotification');

const MINUTE = 60_000;
const start = Date.parse('2027-01-01T20:00:00Z');
const minutesLater = (minutes: number) => start + minutes * MINUTE;

beforeEach(() => jest.spyOn(Date, 'now').mockReturnValue(start));
afterEach(() => panicNotification.hideSession?.());

const show = (minutes: number) => panicNotification.showSession?.('c1', minutesLater(minutes), '', 'token', '');

test.each([
  ['an hour', 60, 50],
  ['eight minutes', 8, 4],
])(
  'of a check-in of %s the phone itself warns in time, and its end takes the lasting notification',
  async (_, length, nudgeAt) => {
    await show(length);
    phone.passUntil(minutesLater(nudgeAt) - 1);
    expect([...phone.shown.keys()]).toEqual(['checkin']);
    phone.passUntil(minutesLater(nudgeAt));
    expect(phone.shown.get('nudge')).toMatchObject({ channelId: 'nudge' });
    expect(phone.shown.get('checkin')?.sticky).toBe(true);
    phone.passUntil(minutesLater(length));
    expect(phone.shown.get('checkin')).toMatchObject({ title: 'armed.title_expired', sticky: false });
  },
);

test('more time moves the warnings; showing the same check-in again warns no second time', async () => {
  await show(30);
  await show(45);
  phone.passUntil(minutesLater(34));
  expect(phone.shown.has('nudge')).toBe(false);
  phone.passUntil(minutesLater(35));
  await panicNotification.hideNudge?.();
  jest.mocked(Date.now).mockReturnValue(minutesLater(40));
  // By what is known of the phone's clock, the same end may come a few seconds off.
  await show(45.1);
  phone.passUntil(minutesLater(44));
  expect([...phone.shown.keys()]).toEqual(['checkin']);

  await panicNotification.showNudge?.(1);
  await show(105);
  expect([...phone.shown.keys()]).toEqual(['checkin']);
});

test('a check-in that ends while it is being shown leaves nothing behind', async () => {
  const showing = show(60);
  await panicNotification.hideSession?.();
  await showing;
  phone.passUntil(minutesLater(60));
  expect(phone.shown.size).toBe(0);
});
