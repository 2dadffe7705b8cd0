import { enteredNumber, isValidPhoneNumberShape, maskPhoneForDisplay, normalisePhone } from './phoneNumbers';

test.each([
  ['07700 900123', '+447700900123'],
  ['(07700) 900-123', '+447700900123'],
  ['+44 (0)7700 900123', '+447700900123'],
  ['0044 07700.900123', '+447700900123'],
  ['447700900123', '+447700900123'],
  ['+44007700900123', '+4407700900123'],
  ['4407700900123', '4407700900123'],
  ['020 7946 0000', '02079460000'],
  ['07700 90012', '0770090012'],
  ['001 202 555 0123', '+12025550123'],
  ['07700 900123 ext 5', '07700900123ext5'],
  ['  ', ''],
])('%j is sent as %j', (typed, sent) => {
  expect(normalisePhone(typed)).toBe(sent);
});

test.each([
  ['+44-7700-900 123', true],
  ['+44 (0)7700 900123', false],
  ['++447700900123', false],
  ['+', false],
  ['', false],
  ['٠٧٧٠٠', false],
])('%j has the shape of a number: %j', (typed, isNumber) => {
  expect(isValidPhoneNumberShape(typed)).toBe(isNumber);
});

test.each([
  ['447700900123', '07700 ••• •••'],
  ['+447700900123', '+4477 ••• •••'],
  ['44', '0 ••• •••'],
])('%j is shown as %j', (number, shown) => {
  expect(maskPhoneForDisplay(number)).toBe(shown);
});

test('a pasted number loses the invisible marks around it, and its digits become plain ones', () => {
  expect(enteredNumber('\u202a+44 7700 900123\u202c')).toBe('+44 7700 900123');
  expect(enteredNumber('๐๗๗๐๐ ٩٠٠ １２３')).toBe('07700 900 123');
});
