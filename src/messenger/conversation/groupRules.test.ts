import { groupStatus, safetyLine } from './groupRules';

const members = (checked: string[], open: string[]) => [
  ...checked.map((name) => ({ name, isChecked: true })),
  ...open.map((name) => ({ name, isChecked: false })),
];

test.each([
  [['A', 'B'], ['C', 'D'], 'Matched with A and B · not yet with C and D'],
  [[], ['A'], 'Not yet matched safety words with A'],
  [['A', 'B', 'C'], [], 'Safety words matched with A, B and C'],
  [[], [], null],
])('matched %j, open %j', (checked, open, line) => {
  expect(safetyLine(members(checked, open))).toBe(line);
});

test.each([
  ['sent', ['a'], ['b'], 'delivered'],
  ['sent', ['a', 'b'], [], 'read'],
  ['sent', [], ['a'], 'sent'],
  ['failed', ['a', 'b'], [], 'failed'],
  ['sending', [], [], 'sending'],
] as const)('%s, read by %j, delivered to %j: %s', (status, readBy, deliveredTo, expected) => {
  expect(groupStatus({ status, readBy: [...readBy], deliveredTo: [...deliveredTo] }, ['a', 'b'])).toBe(expected);
});
