import {
  changedDetails,
  longDate,
  roleBadges,
  rolesFromApps,
  shownAccount,
  shownDetails,
  showsCaveoCopy,
} from './rules';

test.each([
  [[{ roles: ['landlord'] }, { roles: ['professional'] }], 'approved', 'Verified professional'],
  [[{ roles: ['professional'] }], 'pending', 'Professional, verification pending'],
  [[{ roles: ['professional'] }], 'rejected', 'Professional, verification rejected'],
  [[{ roles: ['professional'] }], undefined, 'Professional'],
  [[{ roles: ['landlord'] }], 'approved', undefined],
  [[{}, { roles: undefined }], 'approved', undefined],
])('apps %j and the status %p give the badge %p', (apps, status, label) => {
  const roles = rolesFromApps(apps);
  expect(roleBadges(roles, status)[0]?.label).toBe(label);
  expect(showsCaveoCopy(roles)).toBe(label !== undefined);
});

test('the profile counts before the record of the session, which never offers a new username', () => {
  const user = { id: 'u', workingName: 'Old', username: 'old', usernameChangeAvailable: true };
  expect(shownAccount(null, user)).toMatchObject({ workingName: 'Old', email: '', usernameChangeAvailable: false });
});

const stored = { workingName: 'Noor', phone: '+447700900102' };

test.each([
  ['nothing typed', {}, stored, {}],
  ['blanks for a name', { workingName: '  ' }, stored, {}],
  ['the same again', { workingName: 'Noor ', phone: ' +447700900102' }, stored, {}],
  ['a new name', { workingName: ' Nura ' }, stored, { workingName: 'Nura' }],
  ['a number taken out', { phone: '' }, stored, { phone: null }],
  ['a name before the profile has come', { workingName: 'Nura' }, { workingName: 'Noor' }, { workingName: 'Nura' }],
])('%s: only what was edited is sent', (_, draft, known, changes) => {
  expect(changedDetails(draft, known)).toEqual(changes);
});

test('a profile that arrives late fills only fields that were not edited', () => {
  const draft = { workingName: 'Nura' };
  expect(shownDetails(draft, { workingName: 'Noor' })).toEqual({ workingName: 'Nura', phone: '' });
  expect(shownDetails(draft, stored)).toEqual({ workingName: 'Nura', phone: '+447700900102' });
});

test.each([
  ['1990-03-05', '5 March 1990'],
  ['2027-01-01T12:00:00.000Z', '1 January 2027'],
  [undefined, null],
  ['soon', null],
])('the date %p reads %p', (text, shown) => {
  expect(longDate(text)).toBe(shown);
});
