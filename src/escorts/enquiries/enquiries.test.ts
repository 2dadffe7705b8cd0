import { ageLabel, dayLabel, firstOfDays, nameOf } from './labels';
import { withSent } from './useEnquiryThread';

const MINUTE = 60000;

test.each([
  [-5, 'now'],
  [0.5, 'now'],
  [59, '59m'],
  [24 * 60 - 1, '23h'],
  [24 * 60, 'Yesterday'],
  [2 * 24 * 60 - 1, 'Yesterday'],
  [6 * 24 * 60, '6d'],
])('%s minutes ago reads "%s"', (minutes, label) => {
  const now = Date.parse('2027-03-10T12:00:00Z');
  expect(ageLabel(new Date(now - minutes * MINUTE).toISOString(), now)).toBe(label);
});

test('what is no time, or no name, is not shown as one', () => {
  expect(ageLabel(undefined, 0)).toBe('');
  expect(nameOf({ counterparty: { name: '  ' } })).toBe('Member');
  expect(nameOf({})).toBe('Member');
  expect(dayLabel('soon', 'en')).toBe('');
});

test('a reply that was just sent is shown once, whether or not the list holds it', () => {
  const message = (id: string) => ({ id, sender: 'me', body: id, created_at: '' });
  const ids = (stored: string[]) => withSent(stored.map(message), [message('new')]).map(({ id }) => id);
  expect(ids(['a'])).toEqual(['a', 'new']);
  expect(ids(['a', 'new'])).toEqual(['a', 'new']);
});

test('a day stands before its month, in the language of the app', () => {
  expect(dayLabel('2027-03-09T12:00', 'en')).toBe('9 Mar');
  expect(dayLabel('2027-05-09T12:00', 'es')).toBe('9 may');
});

test('each day of a conversation begins with its first message', () => {
  const at = (id: string, created_at: string) => ({ id, created_at });
  const messages = [
    at('a', '2027-03-09T12:00'),
    at('b', '2027-03-09T23:59'),
    at('c', '2027-03-10T00:00'),
    at('d', '?'),
  ];
  expect([...firstOfDays(messages)].sort()).toEqual(['a', 'c', 'd']);
});
