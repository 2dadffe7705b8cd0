/*
 * Checks the pure rules that turn an alarm into words and numbers: the owner's headline with its
 * advice, the line for each member, the count of safe marks and the number that may be dialled.
 * Each table row gives an input with the text key or digits expected of it. The alarms and members
 * are built with the bare minimum, so a row shows just the fields that decide its case.
 */
import type { Alarm, AlarmRecipient } from './client';
import { dialable, headlineOf, safeMarks, statusOf } from './rules';

const alarm = (fields: Partial<Alarm>): Alarm => ({ id: 'a', state: 'active', recipients: [], ...fields });
const member = (fields: Partial<AlarmRecipient>): AlarmRecipient => ({ member_id: 'm', ...fields });

// A null count is not zero: only a known 0 means that nobody could be reached. An alarm that was
// stood down gets no advice, whatever the count.
test.each<[state: string, reachable: number | null, title: string, notice: string | null]>([
  ['active', 2, 'title_sent', null],
  ['active', null, 'title_sent', null],
  ['active', 0, 'title_reached_nobody', 'nobody_box'],
  ['timed_out', 2, 'title_timed_out', 'timed_out_box'],
  ['timed_out', 0, 'title_timed_out', 'nobody_box'],
  ['stood_down', 0, 'title_stood_down', null],
])('an alarm that is %s and reached %s reads %s', (state, reachable_at_raise, title, notice) => {
  expect(headlineOf(alarm({ state, reachable_at_raise }))).toEqual({
    title: `alarmTruth.${title}`,
    ...(notice && { notice: `alarmTruth.${notice}` }),
  });
});

test.each<Partial<AlarmRecipient>>([{ delivered_at: 'x' }, { seen_at: 'x' }, { response: 'going' }])(
  'a live alarm that nobody could get at first has gone out once a member has %j',
  (fields) => {
    const recipients = [member({}), member(fields)];
    expect(headlineOf(alarm({ reachable_at_raise: 0, recipients }))).toEqual({ title: 'alarmTruth.title_sent' });
    // Once the alarm has timed out, the count at the raise decides alone, and a later sign from a
    // member no longer changes the advice.
    const { notice } = headlineOf(alarm({ state: 'timed_out', reachable_at_raise: 0, recipients }));
    expect(notice).toBe('alarmTruth.nobody_box');
  },
);

// Several rows hold more than one sign, to fix the order: an answer goes before seen, seen before
// delivered, and delivered before a phone that cannot be reached.
test.each<[Partial<AlarmRecipient>, string]>([
  [{ response: 'calling', seen_at: 'x' }, 'calling'],
  [{ response: 'going' }, 'on_the_way'],
  [{ response: 'safe', seen_at: 'x' }, 'says_safe'],
  [{ response: null, seen_at: 'x', delivered_at: 'x' }, 'seen'],
  [{ delivered_at: 'x', reachable: false }, 'reached'],
  [{ reachable: false }, 'no_phone'],
  [{}, 'not_seen'],
])('a member with %j is shown as %s', (fields, status) => {
  expect(statusOf(member(fields)).text).toBe(`alarmTruth.status_${status}`);
});

test('a member counts once as having marked her safe, by answer or by time', () => {
  const recipients = [member({ checked_safe_at: 'x' }), member({ response: 'safe', checked_safe_at: 'x' }), member({})];
  expect(safeMarks(alarm({ recipients }))).toBe(2);
});

// Separators within a number are dropped, while a star, comma or letter ends it. In the row with
// two numbers both have 11 digits, and the first wins because only a longer one replaces it. In
// "*21*0900123456#" the 21 is too short to count as a number.
test.each([
  ['+44 (0)7700 900101', '+447700900101'],
  ['07700-900.101', '07700900101'],
  ['*21*0900123456#', '0900123456'],
  ['07700 900101,,1;2', '07700900101'],
  ['07700 900101 or 020 7946 0000', '07700900101'],
  ['Flat 120: (+44) 7700 900101 ext 5', '+447700900101'],
  ['0171/1234567', '01711234567'],
  ['\u202a๐๘๑ ๒๓๔ ๕๖๗๘\u202c', '0812345678'],
  ['+ (0)', ''],
  ['ask Noor', ''],
  [null, ''],
])('of the call number %s only %j reaches the dialler', (text, dialled) => {
  expect(dialable(text)).toBe(dialled);
});
