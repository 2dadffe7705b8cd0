import { faultOf, normaliseHandle, suggestions } from './handles';

test.each([
  ['@Amber_Fox ', 'amber_fox', null],
  ['', '', 'idle'],
  ['ab', 'ab', 'short'],
  // The length is looked at first.
  ['_a', '_a', 'short'],
  ['a'.repeat(21), 'a'.repeat(21), 'long'],
  ['1abc', '1abc', 'format'],
  ['abc_', 'abc_', 'format'],
  ['ab__cd', 'ab__cd', 'format'],
  ['_abc', '_abc', 'format'],
  ['a1_b2_c3', 'a1_b2_c3', null],
])('%j is checked as %j: %s', (typed, handle, fault) => {
  expect(normaliseHandle(typed)).toBe(handle);
  expect(faultOf(handle)).toBe(fault);
});

test('every suggestion is a handle that can be asked for', () => {
  for (let round = 0; round < 200; round += 1) {
    expect(suggestions().map(faultOf)).toEqual([null, null, null]);
  }
});
