import { startForTest, type TestServer } from '../../standin/testing.ts';

let standIn: TestServer;
let caveo: typeof import('./client');
let marisol: string;
let noor: string;

beforeAll(async () => {
  standIn = await startForTest();
  // Must come before `./client` is first required, as that module fixes its base address while
  // loading.
  process.env.EXPO_PUBLIC_STAND_IN_URL = standIn.server.url;
});
afterAll(() => standIn.server.close());
beforeEach(async () => {
  await standIn.ask('POST', '/control/reset');
  // `Promise.all` keeps the order of the names, so each token lands in its own variable.
  [marisol, noor] = (await Promise.all(['marisol', 'noor'].map(standIn.signIn))).map(
    ({ accessToken }) => accessToken,
  ) as [string, string];
  // The client keeps its sessions in memory. Without a fresh copy, a session from an earlier test
  // would spare a sign-in and upset the counts of hand-offs.
  jest.resetModules();
  caveo = require('./client');
});
// Gives back the real clock and the real `fetch`, which some tests replace.
afterEach(() => jest.restoreAllMocks());

const rule = (rules: object) => standIn.ask('POST', '/control/rules', rules);

/** What reached the stand-in since the reset: the paths, and whose session each call carried. */
async function calls(path: string) {
  const { body } = await standIn.ask('GET', '/control/requests');
  return body.filter((call: { path: string }) => call.path === path);
}
const sessionsOf = async (path: string) =>
  (await calls(path)).map((call: { headers: { authorization: string } }) => call.headers.authorization);

/**
 * Success becomes null, so a call that should have failed can't pass unnoticed. The three fields
 * are copied into a plain object for comparison with `toEqual`.
 */
const failureOf = (work: Promise<unknown>) =>
  work.then(
    () => null,
    ({ status, message, code }) => ({ status, message, code }),
  );

test('one session serves one user until shortly before its end', async () => {
  await caveo.getMyFlagCounts(marisol);
  await caveo.getMyFlagCounts(marisol);
  expect(await calls('/caveo/auth/handoff')).toHaveLength(1);

  const start = Date.now();
  // Still the old session after 1739 seconds, a new one after 1741. With a life of 1800 seconds,
  // the client's default, the renewal falls about a minute before the end.
  jest.spyOn(Date, 'now').mockReturnValue(start + 1739_000);
  await caveo.getMyFlagCounts(marisol);
  expect(await calls('/caveo/auth/handoff')).toHaveLength(1);
  jest.spyOn(Date, 'now').mockReturnValue(start + 1741_000);
  await caveo.getMyFlagCounts(marisol);
  expect(await calls('/caveo/auth/handoff')).toHaveLength(2);

  await caveo.getMyFlagCounts(noor);
  const sessions = await sessionsOf('/caveo/users/me');
  // Three sessions over five calls: two for the first user, before and after the renewal, and one
  // for the second. The app's own token must not appear among them.
  expect(new Set(sessions).size).toBe(3);
  expect(sessions.join()).not.toContain(marisol);
});

test('a refused session is made anew once; a second refusal reaches the screen', async () => {
  await caveo.getMyFlagCounts(marisol);
  // Refuses one call, so the repeat with a new session succeeds. The hand-offs rise from one to
  // two.
  await rule({ path: '/caveo/users/me', status: 401, times: 1 });
  await expect(caveo.getMyFlagCounts(marisol)).resolves.toMatchObject({ redFlagCount: expect.any(Number) });
  expect(await calls('/caveo/auth/handoff')).toHaveLength(2);

  await rule({ path: '/caveo/users/me', status: 401, body: { error: { message: 'Not you.', code: 'NO' } }, times: 2 });
  expect(await failureOf(caveo.getMyFlagCounts(marisol))).toEqual({ status: 401, message: 'Not you.', code: 'NO' });
  // One call to begin with, two for the refusal that was overcome and two for the one that was
  // not: 1 + 2 + 2 = 5.
  expect(await calls('/caveo/users/me')).toHaveLength(5);
});

test.each([
  ['a gateway that is down', { status: 503 }],
  ['a line that is cut', { drop: true }],
])('%s gets a second try after a pause, and no third', async (_, trouble) => {
  // Signs in first, so that the trouble meets a call with a ready session. This call is the one
  // skipped when the log is taken apart below.
  await caveo.getMyFlagCounts(marisol);
  await rule({ path: '/caveo/users/me', ...trouble, times: 1 });
  await caveo.getMyFlagCounts(marisol);
  const [, first, second] = await calls('/caveo/users/me');
  // The client pauses for 1200 ms; the 10 ms less allow for timers and clocks that don't quite
  // agree.
  expect(second.time - first.time).toBeGreaterThanOrEqual(1190);

  // Covers two tries. A third would find the rule used up and succeed, and the expected failure
  // would be missing.
  await rule({ path: '/caveo/users/me', ...trouble, times: 2 });
  expect(await failureOf(caveo.getMyFlagCounts(marisol))).toMatchObject(
    'status' in trouble
      ? { status: 503, message: 'Request failed (503)' }
      : { status: 0, message: 'Could not reach Caveo. Check your connection and try again.' },
  );
});

// An answer without a session token, a page that isn't JSON, and a plain refusal. All three get
// the same message, so the back end's internal words don't reach the member, while the status is
// kept.
test.each([
  [{ status: 200, body: { expiresInSeconds: 1800 } }],
  [{ status: 200, body: 'a page of a hotel’s network' }],
  [{ status: 403, body: { error: { message: 'Internal words' } } }],
])('a hand-off answered with %j is a sign-in that failed, and leaves nothing behind', async (answer) => {
  await rule({ path: '/caveo/auth/handoff', ...answer, times: 1 });
  expect(await failureOf(caveo.getMyFlagCounts(marisol))).toMatchObject({
    status: answer.status,
    message: 'Could not sign in to Caveo. Pull down to retry.',
  });
  // The rule is spent by now, so this call must sign in anew. It would fail if the broken answer
  // had been kept as a session.
  await expect(caveo.getMyFlagCounts(marisol)).resolves.toBeTruthy();
});

test('a token without a user in it is sent nowhere', async () => {
  // From no token at all, through text that isn't built like one, to a payload that can be read
  // but whose `sub` is a number instead of text.
  for (const token of [null, '', 'abc', 'a.b.c', `a.${btoa('{"sub":7}')}.c`]) {
    expect(await failureOf(caveo.getMyFlagCounts(token))).toEqual({
      status: 401,
      message: 'Please sign in again.',
      code: 'SESSION_INVALID',
    });
  }
  // The refusal comes before any network call, so not even the first step of the hand-off is asked
  // for.
  expect(await calls('/launcher/handoff-token')).toHaveLength(0);
});

test('a searched value is escaped in the address', async () => {
  // Unescaped, the slash would begin another path segment and the question mark a query, so
  // another value would be searched.
  await caveo.searchIdentifier(marisol, 'username', 'a/b?c@d e');
  expect(await calls('/caveo/search/username/a%2Fb%3Fc%40d%20e')).toHaveLength(1);
});

test('an incomplete answer is an error, and where a count and its list differ the one that warns counts', async () => {
  const answers = (body: unknown) => rule({ path: '/caveo/search/*', status: 200, body, times: 1 });
  const clear = { type: 'phone', redFlagCount: 0, greenFlagCount: 0, redFlags: [], greenFlags: [] };
  // Takes `redFlagCount` out and keeps the rest, which makes an answer that lacks just this one
  // field.
  const { redFlagCount, ...uncounted } = clear;
  // `redFlags: undefined` vanishes when the rule is turned into JSON, so the list is missing from
  // the answer. The count "5" is text, which `Number.isInteger` refuses.
  for (const half of ['', {}, uncounted, { ...clear, redFlags: undefined }, { ...clear, redFlagCount: '5' }]) {
    await answers(half);
    await expect(caveo.searchIdentifier(marisol, 'phone', '07700 900123')).rejects.toThrow('went wrong');
  }
  // What is no record is left out of the list, not out of the count: he remains flagged.
  await answers({ ...clear, redFlags: [null, { id: 'r-1', details: 7 }] });
  // The count says 0 and the raw list has two entries, so `Math.max(0, 2)` gives 2. The null entry
  // is dropped from the list, and a `details` that isn't text becomes undefined.
  await expect(caveo.searchIdentifier(marisol, 'phone', '07700 900123')).resolves.toMatchObject({
    redFlagCount: 2,
    redFlags: [{ id: 'r-1', details: undefined, photoUrls: [] }],
  });
});

test('an empty entry among the member’s flags and searches is left out; an answer without the list fails', async () => {
  const answer = (path: string, body: unknown) => rule({ path, status: 200, body, times: 1 });
  await answer('/caveo/reports/mine', { reports: [null, { id: 'r-1' }], hasMore: false });
  expect((await caveo.getMyReports(marisol)).reports.map(({ id }) => id)).toEqual(['r-1']);
  // Null is dropped, while the record without a date stays: one entry of two remains.
  await answer('/caveo/search/history', [null, { type: 'phone', createdAt: null }]);
  expect(await caveo.getSearchHistory(marisol)).toHaveLength(1);
  await answer('/caveo/reports/mine', {});
  await expect(caveo.getMyReports(marisol)).rejects.toThrow('went wrong');
  // An object in place of a number is no count, so the whole answer fails although the other count
  // is fine.
  await rule({ path: '/caveo/users/me', body: { redFlagCount: {}, greenFlagCount: 1 } });
  await expect(caveo.getMyFlagCounts(marisol)).rejects.toThrow('went wrong');
});

test('a card is asked for once and arrives as a picture; its refusal keeps the back end’s words', async () => {
  const { base64 } = await caveo.createShareCard(marisol, 'phone', '07700 900123');
  // A PNG starts with the byte 0x89 followed by the letters "PNG", hence the slice from 1 to 4.
  expect(Buffer.from(base64, 'base64').subarray(1, 4).toString()).toBe('PNG');
  expect(await failureOf(caveo.createShareCard(marisol, 'phone', '07700 900234'))).toMatchObject({
    status: 422,
    message: 'A card needs at least 3 reports.',
  });
  // Unlike the calls that read, a card gets no second try after a 503, because each one drawn
  // counts towards the daily limit.
  await rule({ path: '/caveo/share/card', status: 503, times: 1 });
  expect(await failureOf(caveo.createShareCard(marisol, 'phone', '07700 900123'))).toMatchObject({ status: 503 });
  for (const body of ['', '<!doctype html>']) {
    await rule({ path: '/caveo/share/card', status: 200, body, times: 1 });
    expect(await failureOf(caveo.createShareCard(marisol, 'phone', '07700 900123'))).toMatchObject({
      status: 0,
      message: 'Could not read the card image.',
    });
  }
  // One picture, one refusal, one 503 and two unreadable bodies: five calls, each sent once.
  expect(await calls('/caveo/share/card')).toHaveLength(5);
});

test('half a card is none: on a phone a broken line looks like its end', async () => {
  // Taken before the spy is set, as the replacement would otherwise call itself.
  const { fetch } = globalThis;
  jest.spyOn(globalThis, 'fetch').mockImplementation(async (...call) => {
    const response = await fetch(...call);
    // Bound to its response, since `arrayBuffer` fails when called without it.
    const read = response.arrayBuffer.bind(response);
    // The first 200 bytes keep the right beginning but lack the closing chunk, so the check of the
    // end has to notice.
    response.arrayBuffer = async () => (await read()).slice(0, 200);
    return response;
  });
  expect(await failureOf(caveo.createShareCard(marisol, 'phone', '07700 900123'))).toMatchObject({
    message: 'Could not read the card image.',
  });
});

test('a flag can be filed while the list of her flags is refused', async () => {
  // Refuses reading the list but not filing, as the rule names the method GET. The flag is then
  // created without `known`, as on a screen whose list didn't load.
  await rule({ method: 'GET', path: '/caveo/reports/mine', status: 403 });
  const flag = {
    identifierType: 'phone',
    identifierValue: '07700 900999',
    categories: ['punctual'],
    location: 'Leeds',
    incidentDate: '2026-03-07',
    incidentTime: '21:30',
    details: 'Kind.',
  } as const;
  // Required here rather than imported at the top, so that it comes from the same set of modules
  // as the client loaded before this test.
  const { settle } = require('#/api/outcome') as typeof import('#/api/outcome');
  const outcome = await settle(caveo.createGreenFlag(marisol, { ...flag, categories: [...flag.categories] }));
  expect(outcome.end).toBe('done');
});

test('a withdrawal is asked for once, and a second time the back end says that it knows of it', async () => {
  const { settle } = require('#/api/outcome') as typeof import('#/api/outcome');
  const { reports } = await caveo.getMyReports(marisol, 'red', 1);
  const id = reports[0]?.id ?? '';
  // The second round sends the same request again; the back end answers 409, which the client
  // turns into `isNew: false` instead of an error.
  for (const isNew of [true, false]) {
    expect(await settle(caveo.requestWithdrawal(marisol, id, 'A mistake.'))).toEqual({
      end: 'done',
      answer: { isNew },
    });
  }
  // Two requests for two changes: neither was repeated by itself.
  expect(await calls(`/caveo/reports/${id}/withdrawal`)).toHaveLength(2);
});
