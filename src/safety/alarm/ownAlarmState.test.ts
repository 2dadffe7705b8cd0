/*
 * Runs lists of events through the reducer, from the state in which nothing is known, and compares
 * what is left with a short text. Each row names the case, the expected text and the events in
 * their order. The events are shared constants, which works because the reducer returns new
 * objects and keeps nothing between rows.
 */
import type { Alarm } from './client';
import { nothingKnown, type OwnAlarmEvent, reduceOwnAlarm } from './ownAlarmState';

const clock = Date.now();
/**
 * Counted from one fixed clock, so that the ages in the rows differ by exact seconds.
 */
const ago = (seconds: number) => new Date(clock - seconds * 1000).toISOString();
/**
 * The age decides whether an alarm belongs to a raise. Against the raise of a minute ago, one aged
 * 50 seconds came after it and settles it; one aged 70 seconds was there before and leaves it
 * unconfirmed.
 */
const alarm = (id: string, state = 'active', age = 60): Alarm => ({
  id,
  state,
  raised_at: ago(age),
  now: ago(0),
  recipients: [],
});

/** A minute ago. */
const raise: OwnAlarmEvent = { t: 'raiseBegins', at: clock - 60_000, checkinId: 'c1' };
/**
 * Has a check-in of its own, so that the result shows which of two raises was kept.
 */
const raiseAgain: OwnAlarmEvent = { t: 'raiseBegins', at: clock - 30_000, checkinId: 'c2' };
const raiseEnds: OwnAlarmEvent = { t: 'raiseEnds' };
const confirmed: OwnAlarmEvent = { t: 'confirmed', alarm: alarm('a') };
const read = (found: Alarm | null, id?: string): OwnAlarmEvent => ({ t: 'read', alarm: found, id, mayLag: false });
/**
 * With mayLag, a reading of another alarm or of none does not displace the live one. After a is
 * confirmed, an early b that has timed out leaves a live and still becomes the unanswered one.
 */
const readEarly = (found: Alarm | null, id?: string): OwnAlarmEvent => ({ t: 'read', alarm: found, id, mayLag: true });
const ended: OwnAlarmEvent = { t: 'closed', alarm: alarm('a') };
/**
 * Without an alarm no ended id is kept. The event clears the unconfirmed raise only if no raise is
 * still counted as under way.
 */
const dismissed: OwnAlarmEvent = { t: 'closed' };
const signedOut: OwnAlarmEvent = { t: 'signedOut' };

/** The raise that nothing has confirmed, the live alarm, and the one that had no answer. */
test.each<[string, string, OwnAlarmEvent[]]>([
  ['the first of two raises counts', 'c1 - -', [raise, raiseEnds, raiseAgain, raiseEnds]],
  ['a raise is out', '- a -', [raise, confirmed, raiseEnds]],
  ['an answer was lost, and the alarm is found', '- b -', [raise, raiseEnds, read(alarm('b', 'active', 50))]],
  ['it has ended before it is found', '- - b', [raise, raiseEnds, read(alarm('b', 'timed_out', 50))]],
  ['what is found was raised before', 'c1 b -', [raise, raiseEnds, read(alarm('b', 'active', 70))]],
  ['a raise fails beside an earlier alarm', 'c1 a -', [confirmed, raise, raiseEnds]],
  ['that alarm is over', 'c1 - -', [confirmed, raise, raiseEnds, read(null)]],

  ['an early read does not know the alarm', '- a -', [confirmed, readEarly(null), readEarly(null, 'a')]],
  ['it knows an earlier one', '- a b', [confirmed, readEarly(alarm('b', 'timed_out'))]],
  ['it has an earlier one as live', '- a -', [confirmed, readEarly(alarm('b'))]],
  ['it knows the end', '- - -', [confirmed, readEarly(alarm('a', 'stood_down'))]],
  ['a later read does not know the alarm', '- - -', [confirmed, read(null, 'a')]],
  ['another alarm is read by its id', '- a -', [confirmed, read(alarm('b', 'stood_down'), 'b')]],
  ['nobody has answered', '- - a', [confirmed, read(alarm('a', 'timed_out'))]],

  ['the user is safe', '- - -', [confirmed, ended]],
  ['a read from before that comes late', '- - -', [confirmed, ended, read(alarm('a'))]],
  ['the alarm is raised anew', '- a -', [confirmed, ended, confirmed, read(alarm('a'))]],
  ['she has read that it did not go out', '- - -', [raise, raiseEnds, dismissed]],
  ['she leaves that page while the next raise is under way', 'c1 - -', [raise, raiseEnds, raiseAgain, dismissed]],
  ['the session ends during a raise', '- - -', [confirmed, raise, signedOut, raiseEnds]],
])('%s: %s', (_, known, events) => {
  const { unconfirmedRaise, live, unanswered } = events.reduce(reduceOwnAlarm, nothingKnown);
  // A dash stands for nothing, in the order raise, live, unanswered: "c1 a -" is a raise for c1
  // that is unconfirmed beside the live alarm a.
  expect([unconfirmedRaise?.checkinId, live?.id, unanswered?.id].map((id) => id ?? '-').join(' ')).toBe(known);
});
