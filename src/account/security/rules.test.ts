/*
 * Checks the texts for a phone's last use and the order in which password faults are reported,
 * mostly at the exact limits.
 */
import { lastActiveText, passwordFault } from './rules';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

// A negative age is a moment in the future, as from a clock that runs ahead.
test.each([
  [-HOUR, 'Active now'],
  [2 * MINUTE - 1, 'Active now'],
  [2 * MINUTE, 'Active 2 minutes ago'],
  [HOUR - 1, 'Active 59 minutes ago'],
  [HOUR, 'Active 1 hour ago'],
  [DAY - 1, 'Active 23 hours ago'],
  [DAY, 'Active yesterday'],
  [2 * DAY - 1, 'Active yesterday'],
  [2 * DAY, 'Active 2 days ago'],
  [30 * DAY - 1, 'Active 29 days ago'],
  [30 * DAY, 'Active 1 month ago'],
  [60 * DAY, 'Active 2 months ago'],
  [Number.NaN, null],
])('a phone last used %d ms ago reads %p', (age, text) => {
  // Read once, so the age is exact to the millisecond.
  const now = Date.now();
  expect(lastActiveText(now - age, now)).toBe(text);
});

// Eight spaces pass, since entries are not trimmed.
test.each([
  [['old', 'short', ''], 'account.please_fill_in_all_fields'],
  [['old', '1234567', 'other'], 'account.new_password_must_be_at'],
  [['old', '12345678', '12345679'], 'account.new_passwords_do_not_match'],
  [['old', '        ', '        '], null],
])('the entries %j have the fault %p', ([current = '', next = '', repeated = ''], fault) => {
  expect(passwordFault({ current, next, repeated })).toBe(fault);
});
