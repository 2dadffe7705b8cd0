import { translate } from '../ui/text';
import { listTime, talkedWhen } from './dates';

const t = (key: string, params?: object) => translate('en', key, params as never);
const at = (text: string) => new Date(text).getTime();

test.each([
  ['2030-03-05T23:50', '2030-03-06T00:10', 'Talked yesterday'],
  ['2030-03-06T09:00', '2030-03-06T08:00', 'Talked today'],
  ['2030-03-04T09:00', '2030-03-08T09:00', 'Talked Monday'],
  ['2030-03-03T09:00', '2030-03-11T09:00', 'Talked 3 March'],
])('talked at %s, seen at %s: %s', (then, now, text) => {
  expect(talkedWhen(t, at(then), 'en', at(now))).toBe(text);
});

test('what is of today shows its time, anything else its day', () => {
  const now = at('2030-11-04T00:30');
  expect(listTime(at('2030-11-04T00:05'), now)).toBe('00:05');
  expect(listTime(at('2030-11-03T23:59'), now)).toBe('03/11');
});
