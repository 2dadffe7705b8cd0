import type { FRONT } from './order';
import { createRouteRequests, type RouteRequest } from './routeRequests';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const alarmOf = (alarmId: string) => ({ route: 'AlarmAlert', params: { alarmId } }) as const;
const invitation = { route: 'YourThree' } as const;
const checkin = { route: 'CheckinArmed', asked: true } as const;
const help = { route: 'AlarmCountdown', asked: true } as const;
const call: RouteRequest = { route: 'Call', show() {} };
const share = (sharedText: string) => ({ route: 'CaveoShareResult', params: { sharedText }, asked: true }) as const;

/**
 * What each route leaves in front once it has opened. One that is not listed counts as 'page',
 * over which the next request can follow.
 */
const WEIGHTS: Record<string, keyof typeof FRONT | undefined> = {
  AlarmAlert: 'safety',
  CheckinArmed: 'safety',
  AlarmCountdown: 'urgent',
  AlarmTruth: 'urgent',
  NineNineNine: 'urgent',
  Call: 'urgent',
};

/** A stack in which whatever opens lies in front. */
function setUp() {
  const opened: string[] = [];
  const stack = { front: 'page' as keyof typeof FRONT };
  const requests = createRouteRequests(
    ({ route, params }) => {
      // Parameter values stand for the page where it has any, so that two alarms can be told apart
      // as 'a1' and 'a2'.
      opened.push(Object.values(params ?? {}).join() || route);
      stack.front = WEIGHTS[route] ?? 'page';
      return true;
    },
    () => stack.front,
  );
  const wait = (ms = 1000) => {
    jest.advanceTimersByTime(ms);
    // `splice` empties the list, so a page that opened twice would show up in a later answer.
    return opened.splice(0);
  };
  requests.setUser('marisol');
  return {
    ...requests,
    wait,
    /** Something else is in front now. */
    put(front: keyof typeof FRONT) {
      stack.front = front;
      requests.look();
      return wait();
    },
  };
}

test('a page opens once it is certain that no gate comes; one that comes right then keeps it', () => {
  const { ask, wait, put } = setUp();
  ask(alarmOf('a1'));
  expect(wait(349)).toEqual([]);
  // The timer fires 1 ms into this wait, but `deliver` looks at the front again and leaves the
  // request in the queue. No timer runs after that until the next `look`.
  expect(put('closed')).toEqual([]);
  expect(wait(12 * 3_600_000)).toEqual([]);
  expect(put('page')).toEqual(['a1']);
  put('closed');
  expect(put('page')).toEqual([]);
});

test("a colleague's alarm waits for the user's own, and each opens at once over another one and over a check-in", () => {
  const { ask, wait, put } = setUp();
  put('urgent');
  for (const id of ['a1', 'a2']) ask(alarmOf(id));
  expect(wait()).toEqual([]);
  // 'a1' opens after 350 ms and 'a2' 350 ms after that, both within the 1000 ms that `put` waits.
  expect(put('safety')).toEqual(['a1', 'a2']);
});

test("a colleague's alarm that was tapped for opens over the user's own, also when it then comes by itself", () => {
  const { ask, put } = setUp();
  put('urgent');
  ask({ ...alarmOf('a1'), asked: true });
  // The second request replaces the first but takes over its `asked`. Otherwise it would weigh as
  // a plain alarm and stay behind 'urgent'.
  ask(alarmOf('a1'));
  expect(put('urgent')).toEqual(['a1']);
});

// After the name come the requests in the order of asking, what opens when the gate goes, and what
// opens only when a plain page is in front again. Opening a page strips `asked` from those still
// waiting: the tapped check-in no longer gets over 'a1', which came first.
test.each<[string, RouteRequest[], string[], string[]]>([
  ['a tap', [checkin, alarmOf('a1')], ['a1'], ['CheckinArmed']],
  ['a conversation', [{ route: 'Messages', show() {}, asked: true }, alarmOf('a1')], ['a1'], ['Messages']],
  ['an invitation', [invitation, checkin], ['YourThree', 'CheckinArmed'], []],
  ['a call for help', [alarmOf('a1'), help], ['AlarmCountdown'], ['a1']],
  ['a call', [alarmOf('a1'), call], ['Call'], ['a1']],
  [
    'what has come of a raise',
    [help, call, { route: 'AlarmTruth', isOutcome: true }],
    ['AlarmTruth', 'AlarmCountdown', 'Call'],
    [],
  ],
])('after a gate: %s', (_, requests, first, later) => {
  const { ask, put } = setUp();
  put('closed');
  for (const request of requests) ask(request);
  expect([put('page'), put('page')]).toEqual([first, later]);
});

test('the outcome of a raise opens without delay', () => {
  const { ask, wait, put } = setUp();
  put('closed');
  ask(alarmOf('a1'));
  ask({ route: 'AlarmTruth', isOutcome: true });
  put('page');
  expect(wait(0)).toEqual([]);
});

test('what one user was sent or has shared opens for nobody else, and once', () => {
  const { ask, setUser, wait } = setUp();
  setUser(undefined);
  setUser('marisol');
  ask(share('of Marisol'));
  // The request stays marked with 'marisol', so it is out of reach both without a session and for
  // 'noor'.
  setUser(undefined);
  expect(wait()).toEqual([]);
  setUser('noor');
  expect(wait()).toEqual([]);
  for (const opens of [['of Marisol'], []]) {
    setUser('marisol');
    expect(wait()).toEqual(opens);
    setUser('noor');
  }
});

test('without a session only what calls for help opens; the rest waits for the next user', () => {
  const { ask, needApp, put, setUser, wait } = setUp();
  setUser(undefined);
  ask(alarmOf('a1'));
  // The route has no `distinctBy`, so both are the same page and 'two' replaces 'one'.
  for (const text of ['one', 'two']) ask(share(text));
  // An alarm waits, yet `needApp` is false: without a session only 'urgent' pages are in reach,
  // and `AlarmAlert` is 'safety'.
  expect([needApp(), wait()]).toEqual([false, []]);
  ask(help);
  expect([needApp(), wait()]).toEqual([true, ['AlarmCountdown']]);
  put('closed');
  // Noor signs in, and out again before she has passed the lock.
  setUser('noor');
  setUser('theo');
  expect(put('page')).toEqual([]);
  setUser('noor');
  // The alarm goes first and leaves 'safety' in front. The share has lost its `asked` by then, so
  // it needs a plain page.
  expect([wait(), put('page')]).toEqual([['a1'], ['two']]);
});

test('what is over opens no more', () => {
  const { ask, drop, wait } = setUp();
  ask(call);
  // The timer that `ask` started still runs; when it fires, `deliver` finds nothing to open.
  drop(({ route }) => route === 'Call');
  expect(wait()).toEqual([]);
});
