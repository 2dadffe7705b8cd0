import { ApiError, ForeignAnswer, messages } from './http';
import { type Change, learnEnd, type Outcome, settle } from './outcome';

const LOST = new ApiError(0, 'No answer.');
const REFUSED = new ApiError(409, 'It is taken.', undefined, 'TAKEN', true);
const GATEWAY = new ApiError(404, 'Request failed (404)');

/** Answers or fails as told, and notes that it was asked. */
const play = (log: string[], name: string, result: unknown) => async () => {
  log.push(name);
  if (result instanceof Error) throw result;
  return result;
};

const changeOf = (log: string[], sent: unknown, found?: unknown, isSilent?: true): Change => ({
  send: play(log, 'send', sent),
  ...(found !== undefined && { find: play(log, 'find', found) }),
  isSilent,
});

test.each<[string, unknown, unknown, true | undefined, object]>([
  ['an answer', 'record', false, undefined, { end: 'done', answer: 'record' }],
  ['a lost answer, and it was made', LOST, 'record', undefined, { end: 'done', answer: 'record' }],
  ['a lost answer, and it was not made', LOST, false, undefined, { end: 'unknown', error: LOST }],
  ['a line that stays dead', LOST, LOST, undefined, { end: 'unknown', error: LOST }],
  ['a lost answer that nothing tells of', LOST, undefined, undefined, { end: 'unknown', error: LOST }],
  ['a refusal', REFUSED, false, undefined, { end: 'refused', error: REFUSED }],
  ['a refusal of what had arrived before', REFUSED, 'record', undefined, { end: 'done', answer: 'record' }],
  ["a gateway's refusal", GATEWAY, false, undefined, { end: 'unknown', error: new ApiError(0, messages.unreachable) }],
  ['a silent success that shows', null, 'record', true, { end: 'done', answer: 'record' }],
  ['a silent success that does not show', null, false, true, { end: 'unknown' }],
  ['a silent success before the line fails', null, LOST, true, { end: 'done', answer: null }],
  ['a silent success from somebody else', null, new ForeignAnswer(), true, { end: 'unknown' }],
  ['a silent success before a gateway answers', null, GATEWAY, true, { end: 'unknown' }],
])('%s', async (_, sent, found, isSilent, outcome) => {
  expect(await settle(changeOf([], sent, found, isSilent))).toMatchObject(outcome);
});

const UNKNOWN: Outcome = { end: 'unknown', error: LOST };

test.each<[string, Outcome | undefined, unknown, string[]]>([
  ['that may have been made, and was', UNKNOWN, 'record', ['find']],
  ['that may have been made, and was not', UNKNOWN, false, ['find', 'send']],
  ['that was refused', { end: 'refused', error: REFUSED }, 'record', ['send']],
  ['that was made', { end: 'done', answer: 'record' }, 'record', ['send']],
  ['for the first time', undefined, 'record', ['send']],
])('a change %s', async (_, before, found, calls) => {
  const log: string[] = [];
  expect(await settle(changeOf(log, 'record', found), before)).toEqual({ end: 'done', answer: 'record' });
  expect(log).toEqual(calls);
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
