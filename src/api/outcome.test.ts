import { ApiError } from './http';
import { type Change, createAttempts, learnEnd, newEntry, settle } from './outcome';

const LOST = new ApiError(0, 'No answer.');
const DOWN = new ApiError(500, 'Request failed (500)');
const REFUSED = new ApiError(409, 'It is taken.', undefined, 'TAKEN', true);
const REFUSED_TWICE = Object.assign(new ApiError(409, 'It is taken.'), { maybeSentTwice: true });

/** Answers or fails as told, and notes that it was asked. */
const play = (log: string[], name: string, result: unknown) => async () => {
  log.push(name);
  if (result instanceof Error) throw result;
  return result;
};

const changeOf = (log: string[], sent: unknown, found?: unknown): Change => ({
  send: play(log, 'send', sent),
  ...(found !== undefined && { find: play(log, 'find', found) }),
});

test.each<[string, unknown, unknown, object, string[]]>([
  ['an answer', 'record', 'other', { end: 'done', answer: 'record' }, ['send']],
  ['an empty answer', null, false, { end: 'done', answer: null }, ['send']],
  ['a lost answer, and it was made', LOST, 'record', { end: 'done', answer: 'record' }, ['send', 'find']],
  ['a lost answer, and it was not made', LOST, false, { end: 'unknown', error: LOST }, ['send', 'find']],
  ['a line that stays dead', LOST, LOST, { end: 'unknown', error: LOST }, ['send', 'find']],
  ['a lost answer that nothing tells of', LOST, undefined, { end: 'unknown', error: LOST }, ['send']],
  ['a failure of the back end', DOWN, false, { end: 'unknown', error: DOWN }, ['send', 'find']],
  ['a refusal', REFUSED, 'record', { end: 'refused', error: REFUSED }, ['send']],
  ['a refusal of what was sent twice', REFUSED_TWICE, 'record', { end: 'done', answer: 'record' }, ['send', 'find']],
])('%s', async (_, sent, found, outcome, calls) => {
  const log: string[] = [];
  expect(await settle(changeOf(log, sent, found))).toMatchObject(outcome);
  expect(log).toEqual(calls);
});

test('what may have been made is looked up before it is sent again, as it was first asked', async () => {
  const log: string[] = [];
  const attempt = createAttempts();
  const make = (name: string, sent: unknown, found: unknown, about = 'a') =>
    attempt({ send: play(log, `send ${name}`, sent), find: play(log, `find ${name}`, found) }, about);

  await make('1', LOST, false);
  await make('2', REFUSED, 'record');
  expect(log.splice(0)).toEqual(['send 1', 'find 1', 'find 1', 'send 2', 'find 1']);

  // The second attempt has ended for certain, and so does another change.
  await make('3', LOST, false);
  await make('4', 'record', false, 'b');
  await make('5', 'record', false);
  expect(log).toEqual(['send 3', 'find 3', 'send 4', 'send 5']);
});

test('a new entry is one that was not there before', async () => {
  const list = async () => [{ id: 'b' }, { id: 'a' }];
  expect(await newEntry([{ id: 'a' }], list)()).toEqual({ id: 'b' });
  expect(await newEntry([{ id: 'a' }, { id: 'b' }], list)()).toBe(false);
  expect(await newEntry(undefined, list)()).toBe(false);
});

test('a look that takes too long leaves the end unknown', async () => {
  jest.useFakeTimers();
  const outcome = settle({ send: () => Promise.reject(LOST), find: () => new Promise(() => {}) });
  await jest.advanceTimersByTimeAsync(6000);
  expect(await outcome).toEqual({ end: 'unknown', error: LOST });
  jest.useRealTimers();
});

test.each([
  ['that was made', [LOST, 'record'], true],
  ['that was not made', [LOST, LOST, false], false],
])('a change %s is looked up until the back end tells', async (_, answers, isMade) => {
  jest.useFakeTimers();
  const find = async () => {
    const answer = answers.shift();
    if (answer instanceof Error) throw answer;
    return answer as string | false;
  };
  const end = learnEnd({ send: () => Promise.reject(LOST), find }, () => false);
  await jest.advanceTimersByTimeAsync(4 * 60_000);
  expect(await end).toBe(isMade);
  expect(answers).toEqual([]);
  jest.useRealTimers();
});
