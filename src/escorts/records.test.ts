import { ageLabel, nameOf } from './enquiries/labels';
import { blockedFrom, districtFrom, enquiryFrom, mediaFrom, messageFrom } from './records';

test.each([
  [{ id: 7 }],
  [{ id: 7, counterparty: null, last: { snippet: { text: 'hi' }, at: 5 }, unread: 'many', status: null }],
  [{ id: 7, counterparty: { name: 12 }, last: 'hi', archived: 'no' }],
])('an enquiry with odd fields can be shown: %j', (entry) => {
  const enquiry = enquiryFrom(entry);
  expect(enquiry).toMatchObject({ id: '7', status: '', unread: 0, archived: false });
  expect(nameOf(enquiry)).toBe('Member');
  expect(enquiry.last?.snippet ?? '').toBe('');
  expect(ageLabel(enquiry.last?.at, 0)).toBe('');
});

test('texts of another kind read as none', () => {
  expect(blockedFrom({ id: 'a', blocked_at: 5 })).toEqual({ id: 'a', counterparty: { name: '' }, blocked_at: '' });
  expect(messageFrom({ id: 'a', body: ['x'] })).toMatchObject({ body: '', sender: '', removed: false });
  const photo = { id: '7', kind: 'photo', state: '', position: 0, created_at: '', url: '' };
  expect(mediaFrom({ id: 7, position: 'first', created_at: 5, url: null })).toMatchObject(photo);
  expect(districtFrom({ code: 'E1', label: 3 })).toEqual({ code: 'E1', label: '', city: '', position: 0 });
});
