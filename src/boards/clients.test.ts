import { startForTest, type TestServer } from '../../standin/testing.ts';

let standIn: TestServer;
let marisol: string;
let stories: typeof import('./stories/client');
let shouts: typeof import('./shout/client');

beforeAll(async () => {
  standIn = await startForTest();
  process.env.EXPO_PUBLIC_STAND_IN_URL = standIn.server.url;
  stories = require('./stories/client');
  shouts = require('./shout/client');
});
afterAll(() => standIn.server.close());
beforeEach(async () => {
  await standIn.ask('POST', '/control/reset');
  marisol = (await standIn.signIn('marisol')).accessToken;
});

const answer = (path: string, status: number, body?: unknown) =>
  standIn.ask('POST', '/control/rules', { path, status, body });
const lastCall = async () => (await standIn.ask('GET', '/control/requests')).body.at(-1);

test('stories come page after page, each once, under names that are not their writers’', async () => {
  const seen = new Set<string>();
  let cursor: string | null | undefined;
  do {
    const page = await stories.getFeed(marisol, cursor);
    for (const { id, username } of page.items) {
      expect(seen.has(id)).toBe(false);
      expect(username).not.toMatch(/marisol|member/i);
      seen.add(id);
    }
    cursor = page.next_cursor;
  } while (cursor);
  expect(seen.size).toBeGreaterThan(200);
});

test('a refused story tells its code, so that the member can be led on', async () => {
  await expect(stories.createPost(marisol, 'He is on 07700 900 123, watch out').send()).rejects.toMatchObject({
    name: 'OveloError',
    status: 422,
    code: 'phone_number_blocked',
    message: expect.stringContaining('Caveo'),
  });
  await expect(stories.createPost(null, 'A story').send()).rejects.toMatchObject({
    status: 401,
    message: 'Please sign in again.',
  });
});

test('an odd entry hides no good one, and an answer without a list is not an empty one', async () => {
  const good = { id: 'a', username: 'b', body: 'c', created_at: '' };
  const counted = { ...good, id: 7, username: { first: 'b' } };
  await answer('/ovelo/v1/feed', 200, { items: [null, { id: 7 }, good, counted], next_cursor: null });
  expect((await stories.getFeed(marisol)).items).toEqual([good, { ...good, id: '7', username: undefined }]);
  await answer('/ovelo/v1/posts/mine', 200, {});
  await expect(stories.getMyPosts(marisol)).rejects.toThrow('Something went wrong');
  const poster = { name: 'Noor', area: { town: 'Leeds' } };
  await answer('/shout/board', 200, { shouts: [{ id: 7, headline: 'b', poster }, { id: 8, headline: 'b' }, null] });
  expect(await shouts.getBoard(marisol)).toEqual([{ id: '7', headline: 'b', poster: { name: 'Noor' } }]);
  await answer('/shout/mine', 200, {});
  await expect(shouts.getMyShouts(marisol)).rejects.toThrow('Something went wrong');
});

test('a shout that is up does not stand for another one under the same headline', async () => {
  const write = (note?: string) =>
    shouts.createShout(marisol, { type: 'ask', headline: 'Who has toured Wales?', note, offering: null, flags: [] });
  await write('In spring').send();
  expect(await write('In spring').find?.()).toBe('live');
  expect(await write('In autumn').find?.()).toBe(false);
  expect(await write().find?.()).toBe(false);
});

test('an own shout without a note can be edited', async () => {
  await answer('/shout/mine/a', 200, { id: 'a', type: 'ask', headline: 'b', note: null });
  expect(await shouts.getMyShout(marisol, 'a')).toMatchObject({ headline: 'b', note: '', offering: null });
});

test('reactions on offer are those that are switched on, in their order', async () => {
  const keys = async () => (await stories.getReactionsConfig(marisol)).map(({ key }) => key);
  expect(await keys()).toEqual(['heart', 'same', 'laugh', 'strong', 'angry']);
  await answer('/ovelo/v1/reactions/config', 200, [
    { key: 'b', enabled: true, order: 2 },
    { key: 'a', enabled: true, order: 1 },
    { key: 'c', order: 0 },
  ]);
  expect(await keys()).toEqual(['a', 'b']);
});

test('ids are encoded in paths, and a report’s note is trimmed or left out', async () => {
  const id = 'a/b c?';
  await answer(`/ovelo/v1/posts/${encodeURIComponent(id)}/report`, 204);
  await stories.reportPost(marisol, id, 'drugs', '  ').send();
  expect((await lastCall()).body).toEqual({ reason: 'drugs' });
  await answer(`/shout/report/${encodeURIComponent(id)}`, 204);
  await shouts.reportShout(marisol, id, 'drugs', ' two  words ').send();
  expect((await lastCall()).body).toEqual({ reason: 'drugs', note: 'two  words' });
});

test('the board can be read without a session', async () => {
  expect((await shouts.getBoard(null)).length).toBeGreaterThan(100);
  expect((await lastCall()).headers.authorization).toBeUndefined();
});
