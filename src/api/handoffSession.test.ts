import { startForTest, type TestServer } from '../../standin/testing.ts';
import { ApiError } from './http';

let standIn: TestServer;
let marisol: string;
let createHandoffClient: typeof import('./handoffSession').createHandoffClient;

beforeAll(async () => {
  standIn = await startForTest();
  process.env.EXPO_PUBLIC_STAND_IN_URL = standIn.server.url;
  createHandoffClient = require('./handoffSession').createHandoffClient;
});
afterAll(() => standIn.server.close());
beforeEach(async () => {
  await standIn.ask('POST', '/control/reset');
  marisol = (await standIn.signIn('marisol')).accessToken;
});

const answer = (path: string, status: number, body: unknown, times?: number) =>
  standIn.ask('POST', '/control/rules', { path, status, body, times });
const calls = async (path: string) =>
  (await standIn.ask('GET', '/control/requests')).body.filter((call: { path: string }) => call.path === path);

class StoryError extends ApiError {}

/** A back end with its own field names, errors and pause. */
const openStories = () =>
  createHandoffClient({
    targetApp: 'ovelo',
    name: 'Stories',
    baseUrl: `${standIn.server.url}/stories`,
    handoffPath: '/v1/auth/handoff',
    handoffBody: (token) => ({ handoff_token: token }),
    readSession: ({ session_token, expires_at }) => ({
      token: session_token,
      expiresAtMs: Date.parse(String(expires_at)),
    }),
    pauseMs: 0,
    failure: (status, message) => new StoryError(status, message),
    errorOf: (status, text) => new StoryError(status, JSON.parse(text).error),
  });

const session = (minutes: number) => ({
  session_token: 'a-session',
  expires_at: new Date(Date.now() + minutes * 60_000).toISOString(),
});

test('a back end is spoken to in its own fields, and fails with its own errors', async () => {
  const stories = openStories();
  await answer('/stories/v1/auth/handoff', 200, session(5));
  await answer('/stories/v1/posts', 403, { error: 'bad_district' });
  await expect(stories.request('/v1/posts', { token: marisol, method: 'POST', body: {} })).rejects.toEqual(
    new StoryError(403, 'bad_district'),
  );
  expect((await calls('/stories/v1/auth/handoff'))[0].body).toEqual({ handoff_token: expect.any(String) });
  expect((await calls('/stories/v1/posts'))[0].headers.authorization).toBe('Bearer a-session');
  await expect(stories.request('/v1/posts', { token: null })).rejects.toEqual(
    new StoryError(401, 'Please sign in again.'),
  );
});

test.each([
  ['a web page', '<!doctype html>'],
  ['half a record', '{"items":['],
])('%s with status 200 is no answer', async (_, body) => {
  const stories = openStories();
  await answer('/stories/v1/auth/handoff', 200, session(5));
  await answer('/stories/v1/posts', 200, body, 2);
  await answer('/stories/v1/posts', 201, { id: 'p-1' });
  const post = () => stories.request('/v1/posts', { token: marisol, method: 'POST', body: {} });
  await expect(post()).rejects.toMatchObject({ status: 0 });
  await expect(post()).resolves.toEqual({ id: 'p-1' });
});

test('without a pause the second attempt follows at once', async () => {
  const stories = openStories();
  await answer('/stories/v1/auth/handoff', 200, session(5));
  await answer('/stories/v1/feed', 503, {}, 1);
  await answer('/stories/v1/feed', 200, { items: [] });
  await expect(stories.request('/v1/feed', { token: marisol })).resolves.toEqual({ items: [] });
  const [first, second] = await calls('/stories/v1/feed');
  expect(second.time - first.time).toBeLessThan(600);
});

test.each([
  ['in five minutes', session(5), 1],
  ['within the minute', session(0.9), 2],
  ['at a time that cannot be read', { session_token: 'a-session', expires_at: 'soon' }, 2],
])('a session that ends %s serves the call it was made for', async (_, made, count) => {
  const stories = openStories();
  await answer('/stories/v1/auth/handoff', 200, made);
  expect([await stories.getSession(marisol), await stories.getSession(marisol)]).toEqual(['a-session', 'a-session']);
  expect(await calls('/stories/v1/auth/handoff')).toHaveLength(count);
});

test('a call of another kind, such as an upload, gets the session and one more when it is refused', async () => {
  const stories = openStories();
  await answer('/stories/v1/auth/handoff', 200, { ...session(5), session_token: 'old' }, 1);
  await answer('/stories/v1/auth/handoff', 200, { ...session(5), session_token: 'new' });
  const sent: string[] = [];
  const upload = async (token: string) => {
    sent.push(token);
    return { status: token === 'old' ? 401 : 413 };
  };
  await expect(stories.withSession(marisol, upload)).resolves.toEqual({ status: 413 });
  expect(sent).toEqual(['old', 'new']);
});
