/*
 * Checks orderOf as a pure function, without navigation or stores. Each row of the table names
 * what is in front and lists which kinds of arrival may open over it, found by comparing COMES
 * with FRONT.
 */
import { COMES, FRONT, orderOf } from './order';
import type { StandingPage } from './pages';

/**
 * Taken from the function's parameter, since the interface itself is not exported.
 */
type Facts = Parameters<typeof orderOf>[0];

/**
 * The quietest state, over which everything opens; each row overrides only what it is about.
 */
const NOTHING: Facts = { gate: false, messenger: 'closed', pin: false, ownAlarm: false, isHoldUnderWay: false };
const page = (route: StandingPage['route'], params?: object) => ({ page: { route, params } });

/** What opens over it. */
test.each<[string, Partial<Facts>, string]>([
  ['an ordinary page', page('Launcher'), 'byItself alarm asked outcome'],
  ['the messenger', { ...page('AlarmTruth'), ownAlarm: true, messenger: 'open' }, 'alarm asked outcome'],
  ['the page on which a PIN is set', { ...page('AlarmAlert'), pin: true }, 'alarm asked outcome'],
  ['the handbook', page('TheCode'), 'byItself alarm asked outcome'],
  ['her own alarm that is over', page('AlarmTruth'), 'byItself alarm asked outcome'],
  ["a colleague's alarm", page('AlarmAlert'), 'alarm asked outcome'],
  ['a nudge', page('Nudge'), 'alarm asked outcome'],
  ['a running check-in', page('CheckinArmed'), 'alarm asked outcome'],
  ['a taken call', { ...page('Launcher'), messenger: 'taken' }, 'alarm asked outcome'],
  ['a ringing call', { ...page('Launcher'), messenger: 'ringing' }, 'asked outcome'],
  ['her own alarm', { ...page('AlarmTruth'), ownAlarm: true }, 'asked outcome'],
  ['a page that raises one', page('AlarmPress'), 'asked outcome'],
  ['the 999 card', page('NineNineNine'), 'asked outcome'],
  ['the crisis card', page('TheCode', { crisis: '' }), 'asked outcome'],
  ['a hold', { ...page('Launcher'), isHoldUnderWay: true }, ''],
  ['a gate', { gate: true }, ''],
])('over %s', (_, facts, opens) => {
  const { front } = orderOf({ ...NOTHING, ...facts });
  // A colleague's alarm weighs 1, so "alarm" (1), "asked" (2) and "outcome" (3) pass and
  // "byItself" (0) waits. "closed" is 4, above every kind, so a hold or a gate leaves the list
  // empty.
  const comers = Object.entries(COMES).filter(([, count]) => count >= FRONT[front]);
  expect(comers.map(([how]) => how).join(' ')).toBe(opens);
});

// A hold or a gate changes only front. The layer and its own weight have to stay readable, as both
// describe what lies there regardless of whether anything may open over it.
test('what is in sight weighs the same while it is held, and behind a gate', () => {
  const ringing = { ...NOTHING, messenger: 'ringing' } as const;
  for (const more of [{ isHoldUnderWay: true }, { gate: true }])
    expect(orderOf({ ...ringing, ...more })).toMatchObject({ layer: 'messenger', inSight: 'urgent', front: 'closed' });
});
