import { ringState } from './ring';

test.each([
  [1, '1m', true],
  [59 * 60000, '59m', true],
  [59 * 60000 + 1000, '1h 0m', true],
  [5 * 3600000, '5h 0m', true],
  [-1, '0m', false],
])('%i ms left of the badge read %s', (left, label, on) => {
  const now = Date.parse('2027-01-01T12:00:00Z');
  expect(ringState(new Date(now + left).toISOString(), now)).toMatchObject({ label, on });
});
