/*
 * Tests how a message of the verification page is read, how a failure reason becomes a text key
 * and a code, and how attempts end or replace one another. The first two are tables of input and
 * expected result; the attempts run on fake timers, so that ten seconds pass at once.
 */
import { createAttempts, readAnswer } from './attempts';
import { verifyReasonCode, verifyReasonKey } from './rules';

/**
 * Exactly the longest token that `readAnswer` accepts; the table adds one character, making 4097,
 * to see it refused.
 */
const longest = 'x'.repeat(4096);

test.each([
  ['{"token":"abc"}', 'abc', null],
  [JSON.stringify({ token: longest }), longest, null],
  [JSON.stringify({ token: `${longest}x` }), null, 'bad_message'],
  ['{"token":"","reason":"timeout"}', null, 'timeout'],
  ['{"token":7}', null, 'bad_message'],
  ['null', null, 'bad_message'],
  ['hello', null, 'bad_message'],
  [JSON.stringify({ reason: 'r'.repeat(40) }), null, 'r'.repeat(32)],
])('the page says %.40s', (text, token, reason) => {
  expect(readAnswer(text)).toEqual({ token, reason });
});

// `constructor` would be found on a plain object but not in a Map. `200100` must match whole, so
// one more digit gives `other`. In `300-1` the first digit is enough for the text, while the code
// may hold only letters and digits and comes out null.
test.each([
  [null, 'failed', null],
  ['page_error', 'failed', null],
  ['timeout', 'slow', null],
  ['constructor', 'other', null],
  ['error:200100', 'clock', '200100'],
  ['error:2001001', 'other', '2001001'],
  ['error:110510', 'browser', '110510'],
  ['error:110620', 'slow', '110620'],
  ['error:110200', 'setup', '110200'],
  ['error:110900', 'other', '110900'],
  ['ERROR:300Abc', 'blocked', '300Abc'],
  ['error:300-1', 'blocked', null],
  ['error:100', 'failed', '100'],
  ['error:', 'other', null],
])('%s is explained', (reason, key, code) => {
  expect([verifyReasonKey(reason), verifyReasonCode(reason)]).toEqual([`signupV2.verify_${key}`, code]);
});

describe('an attempt', () => {
  beforeEach(() => jest.useFakeTimers());
  afterEach(() => jest.useRealTimers());

  it('ends after ten seconds without an answer', async () => {
    const attempts = createAttempts();
    const result = attempts.getResult();
    // The number is set before `getResult` returns, so it can be read without waiting.
    expect(attempts.get()).toBe(1);
    jest.advanceTimersByTime(9_999);
    expect(attempts.get()).toBe(1);
    jest.advanceTimersByTime(1);
    expect(attempts.get()).toBe(0);
    expect(await result).toEqual({ token: null, reason: 'no_answer' });
  });

  it('gives way to a newer one, whose page alone is heard', async () => {
    const attempts = createAttempts();
    const first = attempts.getResult();
    const second = attempts.getResult();
    expect((await first).reason).toBe('no_answer');
    // Attempt 1 was settled when attempt 2 began, so neither its message nor its failure matches
    // the current number.
    attempts.hear(1, '{"token":"of the old page"}');
    attempts.fail(1);
    attempts.hear(2, '{"token":"of the new page"}');
    expect((await second).token).toBe('of the new page');
    attempts.hear(2, '{"token":"too late"}');
    expect(attempts.get()).toBe(0);
  });
});
