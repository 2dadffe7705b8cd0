import { startForTest, type TestServer } from '../../../standin/testing.ts';

let standIn: TestServer;
let token: string;
let actions: typeof import('./actions');
let client: typeof import('./client');

beforeAll(async () => {
  standIn = await startForTest();
  process.env.EXPO_PUBLIC_API_URL = standIn.server.url;
  jest.resetModules();
  actions = require('./actions');
  client = require('./client');
});
afterAll(() => standIn.server.close());
beforeEach(async () => {
  await standIn.ask('POST', '/control/reset');
  token = (await standIn.signIn('marisol')).accessToken;
});

const rule = (rules: object) => standIn.ask('POST', '/control/rules', rules);
const sent = async (end: string) => {
  const { body } = await standIn.ask('GET', '/control/requests');
  return body.filter(({ method, path }: { method: string; path: string }) => method === 'POST' && path.endsWith(end))
    .length;
};
const plan = { client_label: 'M.', address: '4 Quay Street', minutes: 30 };

test('a start whose answer is lost has happened, and is not sent again', async () => {
  await rule({ method: 'POST', path: '/checkin/sessions', drop: 'answer' });
  expect(await actions.start(token, plan)).toBe(true);
  expect(await sent('/sessions')).toBe(1);
});

test('a start that never arrived is reported as that', async () => {
  await rule({ method: 'POST', path: '/checkin/sessions', drop: true });
  expect(await actions.start(token, plan)).toBe(false);
});

test('a check-in that runs already is as good as a started one', async () => {
  await actions.start(token, plan);
  expect(await actions.start(token, plan)).toBe(true);
});

test.each([
  ['answer', 15],
  [true, null],
])('added time with drop: %s', async (drop, added) => {
  const before = await client.startCheckin(token, plan);
  await rule({ path: '*/extend', drop });
  const after = await actions.addTime(token, before, 15).catch(() => null);
  expect(after && (Date.parse(after.due_at) - Date.parse(before.due_at)) / 60_000).toBe(added);
  expect(await sent('/extend')).toBe(1);
});

test.each([
  ['the answers are lost', { path: '*/safe', drop: 'answer' }, true],
  ['it never arrives', { path: '*/safe', drop: true }, false],
  ['a web page answers in its place', { path: '*/safe', status: 200, body: '<!doctype html>' }, false],
  ['nothing can be reached', { path: '/checkin/*', drop: true }, false],
])('"I am safe" where %s', async (_, weather, isEnded) => {
  const running = await client.startCheckin(token, plan);
  await rule(weather);
  expect(await actions.endSafely(token, running)).toBe(isEnded);
});

test('"I am safe" ends a check-in that the page could not read', async () => {
  await client.startCheckin(token, plan);
  expect(await actions.endSafely(token, undefined)).toBe(true);
  expect(await client.getCurrentCheckin(token)).toBeNull();
});
