import { blockedWhen } from './blockedWhen';
import { type Translate, translate } from './text';

const HOUR = 3_600_000;
const now = Date.UTC(2026, 2, 12, 12);

test.each([
  [23, 'Blocked today'],
  [24, 'Blocked yesterday'],
  [48, 'Blocked 2 days ago'],
  [7 * 24, 'Blocked 5 March'],
])('after %i hours: %s', (hours, text) => {
  const t: Translate = (key, params) => translate('en', key, params);
  expect(blockedWhen(now - hours * HOUR, now, t, 'en')).toBe(text);
});
