/*
 * Checks which refusals of a card get their own text, and that a near miss gets none: a known
 * message under another status, or a longer word where the pattern wants a word's end.
 */
import { ApiError } from '#/api/http';
import { shareCardRefusalKey } from './refusals';

test.each([
  [403, 'Card sharing is not available yet', 'err_off'],
  [422, 'a card needs at least 4 reports.', 'err_min_reports'],
  [422, 'No cards for time-waster-only numbers.', 'err_time_waster'],
  [429, 'You can create up to 10 cards per day.', 'err_daily_limit'],
  [429, 'Too many requests, slow down', 'err_too_many'],
  [429, 'Too many requestsX', null],
  [403, 'Forbidden', null],
  [422, 'Card sharing is not available yet.', null],
])('%d %j is explained as %j', (status, message, key) => {
  // `key &&` lets null through, so the rows with null expect null and not a text key.
  expect(shareCardRefusalKey(new ApiError(status, message))).toBe(key && `shareCard.${key}`);
});

test('an error of any other kind is not explained', () => {
  expect(shareCardRefusalKey(new Error('Too many requests'))).toBeNull();
});
