import { ageLabel, nameOf } from './labels';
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
});

test('a reply that was just sent is shown once, whether or not the list holds it', () => {
  const message = (id: string) => ({ id, sender: 'me', body: id, created_at: '' });
  const ids = (stored: string[]) => withSent(stored.map(message), [message('new')]).map(({ id }) => id);
  expect(ids(['a'])).toEqual(['a', 'new']);
  expect(ids(['a', 'new'])).toEqual(['a', 'new']);
});
