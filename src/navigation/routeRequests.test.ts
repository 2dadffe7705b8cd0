import type { Thing } from './precedence';
import { createRouteRequests, levelOf, type RouteRequest, type WeighedPage } from './routeRequests';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const MINUTE = 60_000;
const launcher: WeighedPage = { route: 'Launcher', level: 'page' };
const alarmOf = (alarmId: string) => ({ route: 'AlarmAlert', params: { alarmId } }) as const;
const alarm = alarmOf('a1');
const invitation = { route: 'YourThree' } as const;

/** A stack in which whatever opens lies in front, until it is left. */
function setUp(reach: 'nothing' | 'signedOut' | 'signedIn' = 'signedIn') {
  const opened: string[] = [];
  const stack = { isThere: true, pages: [launcher] };
  const inFront = (): Thing => ({ level: stack.pages.at(-1)?.level ?? 'page' });
  const requests = createRouteRequests((request) => {
    if (!stack.isThere) return false;
    const { route, params } = request;
    opened.push(Object.values(params ?? {}).join() || route);
    if (!('show' in request)) {
      stack.pages = [...stack.pages, { route, params, level: levelOf(request) } as WeighedPage];
      requests.setStanding(stack.pages);
    }
    return true;
  }, inFront);
  requests.setReach(reach);
  const wait = (ms = 1000) => {
    jest.advanceTimersByTime(ms);
    return opened.splice(0);
  };
  return {
    ...requests,
    stack,
    wait,
    leave() {
      stack.pages = stack.pages.slice(0, -1);
      requests.setStanding(stack.pages);
      return wait();
    },
    /** A gate takes the stack away for so long. */
    passGate(ms = 0) {
      requests.setReach('nothing');
      stack.pages = [launcher];
      jest.advanceTimersByTime(ms);
      requests.setReach('signedIn');
      requests.setStanding(stack.pages);
      return wait();
    },
  };
}

test('a page opens once it is certain that no gate comes; one that comes right then does not swallow it', () => {
  const { ask, wait, stack, setReach, passGate } = setUp();
  ask(alarm);
  expect(wait(349)).toEqual([]);
  setReach('nothing');
  expect(wait()).toEqual([]);
  setReach('signedIn');
  stack.isThere = false;
  expect(wait()).toEqual([]);
  stack.isThere = true;
  expect(passGate()).toEqual(['a1']);
});

test('of three alarms each opens when the one before is left, and an invitation after them', () => {
  const { ask, wait, leave, passGate } = setUp();
  for (const page of [invitation, alarmOf('a1'), alarmOf('a2'), alarmOf('a3')]) ask(page);
  expect(wait(MINUTE)).toEqual(['a1']);
  expect(passGate()).toEqual(['a1']);
  expect([leave(), leave(), leave()]).toEqual([['a2'], ['a3'], ['YourThree']]);
});

test('a tap opens over an alarm, but not over one that came up after it', () => {
  const { ask, wait, leave } = setUp();
  const tapped = { route: 'EscortsAvailability', asked: true } as const;
  ask(alarm);
  wait();
  ask(tapped);
  expect(wait()).toEqual(['EscortsAvailability']);
  leave();
  ask({ ...tapped });
  ask({ ...alarmOf('a2'), asked: true });
  expect(wait()).toEqual(['a2']);
  expect(leave()).toEqual([]);
});

test('during a raise nothing opens; then its outcome does, without delay and before all else', () => {
  const { ask, wait, holdBack, leave } = setUp();
  ask(alarm);
  wait(300);
  holdBack(true);
  ask({ route: 'Messages', show() {}, asked: true });
  ask({ route: 'AlarmTruth', isOutcome: true, asked: true });
  expect(wait(5000)).toEqual([]);
  holdBack(false);
  expect(wait(0)).toEqual(['AlarmTruth']);
  expect(wait()).toEqual([]);
  expect(leave()).toEqual(['a1']);
});

test.each<[string, RouteRequest, number, string[]]>([
  ['a page', { route: 'EscortsAvailability', asked: true }, 2, []],
  ['"Raise the alarm now"', { route: 'AlarmCountdown', asked: true }, 2, []],
  ['a conversation', { route: 'Messages', show() {}, asked: true }, 2, []],
  ['an emergency card', { route: 'NineNineNine' }, 30, []],
  ['an alarm', alarm, 600, ['a1']],
  ['a ringing call', { route: 'Call', show() {} }, 600, ['Call']],
  ['shared text', { route: 'CaveoShareResult', params: { sharedText: 'text' }, outlivesSession: true }, 600, ['text']],
])('%s that waits behind the lock lapses', (_, request, minutes, afterwards) => {
  for (const [ms, opens] of [
    [minutes * MINUTE - 1000, true],
    [minutes * MINUTE, false],
  ] as const) {
    const { ask, wait, setReach } = setUp('nothing');
    ask(request);
    wait(ms);
    setReach('signedIn');
    expect(wait().length).toBe(opens ? 1 : afterwards.length);
  }
});

test('an alarm and a card in front of the lock are there again after it, once; pages she has opened are not', () => {
  const { stack, setStanding, wait, leave, passGate, ask } = setUp();
  stack.pages = [
    launcher,
    { route: 'CheckinArmed', level: 'safety' },
    { ...alarmOf('over'), level: 'page' },
    { ...alarm, level: 'safety' },
    { route: 'TheCode', params: { crisis: 'robbed' }, level: 'safety' },
  ];
  setStanding(stack.pages);
  expect(passGate(3 * MINUTE)).toEqual(['robbed']);
  expect(leave()).toEqual(['a1']);
  expect(passGate(3 * MINUTE)).toEqual([]);
  ask(invitation);
  wait();
  expect(passGate(MINUTE)).toEqual(['YourThree']);
  expect(passGate()).toEqual([]);
});

test('what is over opens no more, and later texts take the place of earlier ones', () => {
  const { ask, drop, setReach, wait } = setUp('nothing');
  ask(alarm);
  for (const sharedText of ['one', 'two']) ask({ route: 'CaveoShareResult', params: { sharedText } });
  drop(({ route }) => route === 'AlarmAlert');
  setReach('signedIn');
  expect(wait()).toEqual(['two']);
});

test('without a session only what needs none opens; the rest ends with it, shared text excepted', () => {
  const { ask, wait, leave, setReach, forget, weightiest } = setUp('signedOut');
  ask(alarm);
  ask({ route: 'CaveoShareResult', params: { sharedText: 'text' }, outlivesSession: true });
  expect(weightiest(false)).toBe('page');
  ask({ route: 'NineNineNine', signedOut: true });
  expect(weightiest(false)).toBe('safety');
  expect(wait()).toEqual(['NineNineNine']);
  forget();
  leave();
  setReach('signedIn');
  expect(wait()).toEqual(['text']);
});

test('a text that was shared behind the lock opens for that user alone, and one without a session for the next', () => {
  const { ask, setReach, setUser, wait } = setUp();
  const share = (sharedText: string) =>
    ask({ route: 'CaveoShareResult', params: { sharedText }, outlivesSession: true });
  const signIn = (userId: string) => {
    setReach('nothing');
    setUser(undefined);
    setUser(userId);
    setReach('signedIn');
    return wait();
  };
  setUser('marisol');
  share('of Marisol');
  expect([signIn('noor'), signIn('marisol')]).toEqual([[], ['of Marisol']]);

  setReach('nothing');
  setUser(undefined);
  share('of nobody');
  // Noor signs in, and out again before she has passed the lock.
  setUser('noor');
  expect([signIn('theo'), signIn('noor')]).toEqual([[], ['of nobody']]);
});

test('a call that is in sight already does not come back over what she opens next', () => {
  const { ask, setStanding, stack, wait, setReach } = setUp('nothing');
  const call: RouteRequest = { route: 'Call', show() {} };
  ask(call);
  stack.pages = [{ ...launcher, level: 'call' }];
  setStanding(stack.pages);
  ask({ ...call, asked: true });
  stack.pages = [launcher];
  setReach('signedIn');
  setStanding(stack.pages);
  expect(wait()).toEqual([]);
});
