import { createRouteRequests, type RouteRequest } from './requests';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

function setUp() {
  const opened: string[] = [];
  const requests = createRouteRequests((request: RouteRequest) => opened.push(request.route));
  return { opened, ...requests };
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
  expect(opened).toEqual(['AlarmAlert']);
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
  expect(opened).toEqual(['AlarmAlert']);
});

test('without a session only what needs none opens', () => {
  const { opened, ask, setReach } = setUp();
  setReach('signedOut');
  ask({ route: 'AlarmCountdown' });
  ask({ route: 'NineNineNine', signedOut: true });
  jest.runAllTimers();
  expect(opened).toEqual(['NineNineNine']);
  setReach('signedIn');
  jest.runAllTimers();
  expect(opened).toEqual(['NineNineNine', 'AlarmCountdown']);
});

test('the same request twice opens one page; what a session asked for ends with it', () => {
  const { opened, ask, setReach, forget } = setUp();
  ask(alarm);
  ask({ ...alarm });
  setReach('signedIn');
  jest.runAllTimers();
  expect(opened).toEqual(['AlarmAlert']);
  ask(alarm);
  forget();
  jest.runAllTimers();
  expect(opened).toEqual(['AlarmAlert']);
});
