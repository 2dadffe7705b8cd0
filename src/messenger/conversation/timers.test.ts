import { translate } from '../ui/text';
import { groupTimerLabel, timerLabel } from './timers';

test.each([
  [86_400, 'en', '1 day'],
  [604_800, 'en', '7 days'],
  [2_592_000, 'es', '30 días'],
  [3600, 'en', '1 hour'],
  [5400, 'en', '2 hours'],
  [90, 'en', '2 minutes'],
  [20, 'en', '0 minutes'],
])('%i seconds in %s are %s', (seconds, lang, label) => {
  expect(timerLabel(seconds, (key, params) => translate(lang, key, params), lang)).toBe(label);
});

test('the timer of a group reads as it was chosen', () => {
  expect([0, 86_400, 604_800, 5400].map(groupTimerLabel)).toEqual([null, '1 day', '7 days', '2 h']);
});
