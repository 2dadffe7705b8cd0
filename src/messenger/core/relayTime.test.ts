import { relayTime } from './relayTime';

const AT = Date.UTC(2027, 0, 1, 8);

test.each([
  [AT, AT],
  [AT / 1000, AT],
  ['2027-01-01T08:00:00Z', AT],
  ['soon', undefined],
  [undefined, undefined],
  [Number.NaN, undefined],
])('the stamp %j', (stamp, time) => {
  expect(relayTime(stamp)).toBe(time);
});
