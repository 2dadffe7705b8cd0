/*
 * Runs `opensNow` over a table of pairs, each naming what comes, what is in front and what is
 * expected. Every outcome but 'waits' counts as opening. Another test holds the table itself to
 * completeness, so that a new kind of comer or front cannot go untested unnoticed.
 */
import { pageFacts, ROUTE_NAMES } from './pages';
import { opensNow } from './precedence';
import { COMERS, FRONTS, PAIRS, SAFETY_PAGES } from './testing/precedenceTable';

test.each(PAIRS)('%s over %s: %s', (comes, inFront, does) => {
  expect(opensNow(COMERS[comes], FRONTS[inFront], false)).toBe(does !== 'waits');
  // While an alarm is being raised the table does not matter: each pair has to wait.
  expect(opensNow(COMERS[comes], FRONTS[inFront], true)).toBe(false);
});

const isGate = (name: string) => ['update', 'renewalLock', 'lock'].includes(name);

test('the table has a line for every pair, and every page its level', () => {
  // Two gates never need a line against each other. Any other pair needs exactly one, so a
  // duplicate is reported here as well.
  const missing = Object.keys(COMERS).flatMap((comes) =>
    Object.keys(FRONTS)
      .filter((inFront) => !(isGate(comes) && isGate(inFront)))
      .filter((inFront) => PAIRS.filter((pair) => pair[0] === comes && pair[1] === inFront).length !== 1)
      .map((inFront) => `${comes} over ${inFront}`),
  );
  expect(missing).toEqual([]);
  const levels = ROUTE_NAMES.map((name) => [name, pageFacts(name).level]);
  expect(levels).toEqual(ROUTE_NAMES.map((name) => [name, SAFETY_PAGES.includes(name) ? 'safety' : 'page']));
});
