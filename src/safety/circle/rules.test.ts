import { isMutual } from './rules';

const asks = (name: string, state = 'accepted') => ({ id: name, owner_id: `u-${name}`, name, state });
const member = (member_name: string, reciprocal_state: string | null = 'accepted') => ({
  id: member_name,
  member_name,
  state: 'accepted',
  reciprocal_state,
});

test.each([
  ['in both circles', asks('Noor'), [], [member('Noor')], true],
  ['not in the user’s circle', asks('Noor'), [], [member('Theo')], false],
  ['a namesake is in the user’s circle', asks('Noor'), [], [member('Noor', null)], false],
  ['two people of one name ask', asks('Noor'), [asks('Noor')], [member('Noor')], false],
  ['has not been answered', asks('Noor', 'invited'), [], [member('Noor')], false],
])('a colleague who is %s', (_, entry, others, members, expected) => {
  expect(isMutual(entry, [entry, ...others], members)).toBe(expected);
});
