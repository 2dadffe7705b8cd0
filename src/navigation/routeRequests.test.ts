import { createRouteRequests, type RouteRequest } from './routeRequests';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

function setUp() {
  const opened: RouteRequest[] = [];
  const stack = { isThere: true };
  const requests = createRouteRequests((request) => stack.isThere && opened.push(request) > 0);
  return { opened, stack, ...requests };
}

const alarm: RouteRequest = { route: 'AlarmAlert', params: { alarmId: 'a1' } };

test('a page asked for behind a gate opens once the gate has gone, however late', () => {
  const { opened, ask, setReach } = setUp();
  ask(alarm);
  jest.advanceTimersByTime(600000);
  setReach('signedIn');
  jest.advanceTimersByTime(349);
  expect(opened).toEqual([]);
  jest.advanceTimersByTime(1);
  expect(opened).toMatchObject([alarm]);
});

test('a gate that comes up right after the request does not swallow it', () => {
  const { opened, ask, setReach } = setUp();
  setReach('signedIn');
  ask(alarm);
  jest.advanceTimersByTime(200);
  setReach('nothing');
  jest.advanceTimersByTime(5000);
  expect(opened).toEqual([]);
  setReach('signedIn');
  jest.runAllTimers();
  expect(opened).toMatchObject([alarm]);
});

test('a gate that took the stack away at the very moment of opening does not swallow it either', () => {
  const { opened, stack, ask, setReach } = setUp();
  setReach('signedIn');
  ask(alarm);
  stack.isThere = false;
  jest.runAllTimers();
  setReach('nothing');
  stack.isThere = true;
  setReach('signedIn');
  jest.runAllTimers();
  expect(opened).toMatchObject([alarm]);
});

test('what has come of a hold opens at once, above a colleague’s alarm and an invitation that waited for it', () => {
  const { opened, ask, setReach, holdBack } = setUp();
  setReach('signedIn');
  holdBack(true);
  const outcome: RouteRequest = { route: 'AlarmTruth', isOutcome: true };
  for (const request of [outcome, alarm, { route: 'YourThree' } as const]) ask(request);
  jest.advanceTimersByTime(5000);
  expect(opened).toEqual([]);
  holdBack(false);
  jest.advanceTimersByTime(0);
  expect(opened).toEqual([{ route: 'YourThree' }, alarm, outcome]);
});

test.each<[string, RouteRequest, RouteRequest]>([
  ['an invitation', { route: 'YourThree', canWait: true }, alarm],
  ["a colleague's alarm", { ...alarm, yieldsToOwnAlarm: true }, { route: 'AlarmTruth' }],
])('%s that was not tapped waits until the alarm in front is left', (_, request, inFront) => {
  const { opened, ask, setReach, setStanding } = setUp();
  setReach('signedIn');
  setStanding([{ route: 'Launcher' }, inFront]);
  expect(ask(request)).toBe(false);
  jest.runAllTimers();
  expect(opened).toEqual([]);
  setStanding([{ route: 'Launcher' }]);
  jest.runAllTimers();
  expect(opened).toEqual([request]);
});

test('without a session only what needs none opens', () => {
  const { opened, ask, setReach } = setUp();
  setReach('signedOut');
  ask({ route: 'AlarmCountdown' });
  ask({ route: 'NineNineNine', signedOut: true });
  jest.runAllTimers();
  expect(opened).toMatchObject([{ route: 'NineNineNine' }]);
  setReach('signedIn');
  jest.runAllTimers();
  expect(opened).toMatchObject([{ route: 'NineNineNine' }, { route: 'AlarmCountdown' }]);
});

test('of two requests for one page the later one opens, and of two alarms both', () => {
  const { opened, ask, setReach } = setUp();
  const other = { ...alarm, params: { alarmId: 'a2' } };
  const shared = (sharedText: string): RouteRequest => ({ route: 'CaveoShareResult', params: { sharedText } });
  for (const request of [alarm, shared('one'), other, shared('two'), alarm]) ask(request);
  setReach('signedIn');
  jest.runAllTimers();
  expect(opened).toEqual([shared('two'), other, alarm]);
});

test('nothing opens under a finger that is raising the alarm, and nothing is lost', () => {
  const { opened, ask, setReach, holdBack } = setUp();
  setReach('signedIn');
  ask(alarm);
  jest.advanceTimersByTime(300);
  holdBack(true);
  jest.advanceTimersByTime(5000);
  expect(opened).toEqual([]);
  ask({ route: 'AlarmTruth' });
  holdBack(false);
  jest.runAllTimers();
  expect(opened).toMatchObject([{ route: 'AlarmAlert' }, { route: 'AlarmTruth' }]);
});

test('what was asked for in a session ends with it, shared text and the emergency card excepted', () => {
  const { opened, ask, setReach, forget } = setUp();
  ask(alarm);
  ask({ route: 'CaveoShareResult', params: { sharedText: 'text' }, outlivesSession: true });
  ask({ route: 'NineNineNine', signedOut: true });
  forget();
  setReach('signedIn');
  jest.runAllTimers();
  expect(opened).toMatchObject([{ route: 'CaveoShareResult' }, { route: 'NineNineNine' }]);
});

test('a text that was shared behind the lock opens for that user alone, and one without a session for the next', () => {
  const { opened, ask, setReach, setUser } = setUp();
  const share = (sharedText: string) =>
    ask({ route: 'CaveoShareResult', params: { sharedText }, outlivesSession: true });
  const signIn = (userId: string) => {
    setReach('nothing');
    setUser(undefined);
    setUser(userId);
    setReach('signedIn');
    jest.runAllTimers();
    return opened.splice(0).map(({ params }) => params);
  };
  setUser('marisol');
  share('of Marisol');
  expect([signIn('noor'), signIn('marisol')]).toEqual([[], [{ sharedText: 'of Marisol' }]]);

  setReach('nothing');
  setUser(undefined);
  share('of nobody');
  // Noor signs in, and out again before she has passed the lock.
  setUser('noor');
  expect([signIn('theo'), signIn('noor')]).toEqual([[], [{ sharedText: 'of nobody' }]]);
});

test('a page that a late gate takes away opens again after it, unless the user had left it or had time to use it', () => {
  const { opened, ask, setReach, setStanding } = setUp();
  const other = { ...alarm, params: { alarmId: 'a2' } };
  const passGate = () => {
    setReach('nothing');
    setReach('signedIn');
    jest.advanceTimersByTime(350);
    return opened.splice(0);
  };
  setReach('signedIn');
  for (const request of [alarm, other, { route: 'AlarmCountdown' } as const]) ask(request);
  jest.advanceTimersByTime(10000);
  opened.splice(0);
  setStanding([{ route: 'Launcher' }, other, { route: 'AlarmCountdown' }, { route: 'NineNineNine' }]);
  expect(passGate()).toMatchObject([other]);
  jest.advanceTimersByTime(15000);
  expect(passGate()).toEqual([]);
});
