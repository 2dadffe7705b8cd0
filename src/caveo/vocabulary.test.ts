import { translate } from '#/i18n';
import { RED_FLAG_CATEGORIES as VERDICT_BITS } from './lookup';
import {
  categoryLabel,
  categoryShortLabel,
  displayIdentifierValue,
  flaggedIdentifierValue,
  GREEN_FLAG_CATEGORIES,
  getCategoryOption,
  isValidTime,
  parseUkDateToIso,
  RED_FLAG_CATEGORIES,
} from './vocabulary';

const speak = (lang: string) => (key: string) => translate(lang, key);

test('the tables, the dictionary and the bits of a verdict name the same categories', () => {
  expect(RED_FLAG_CATEGORIES.map(({ slug }) => slug)).toEqual([...VERDICT_BITS]);
  for (const { slug, label, shortLabel } of [...RED_FLAG_CATEGORIES, ...GREEN_FLAG_CATEGORIES]) {
    expect([categoryLabel(slug, speak('en')), categoryShortLabel(slug, speak('en'))]).toEqual([label, shortLabel]);
    expect(getCategoryOption(slug).slug).toBe(slug);
  }
});

test('a category of a later version is shown as "other"', () => {
  expect(categoryLabel('drone_delivery', speak('th'))).toBe(translate('th', 'reportCategory.other'));
  expect(getCategoryOption('drone_delivery')).toMatchObject({ icon: 'help-circle-outline', label: 'drone_delivery' });
});

test.each([
  ['29/02/2024', '2024-02-29'],
  [' 05/11/2023 ', '2023-11-05'],
  ['29/02/2023', null],
  ['31/04/2024', null],
  ['00/01/2024', null],
  ['01/13/2024', null],
  ['1/2/2024', null],
  ['2024-02-29', null],
  ['01/01/0099', null],
])('the date %j is sent as %j', (typed, sent) => {
  expect(parseUkDateToIso(typed)).toBe(sent);
});

test.each([
  ['00:00', true],
  [' 09:30 ', true],
  ['23:59', true],
  ['9:30', false],
  ['24:00', false],
  ['12:60', false],
])('the time %j is valid: %j', (typed, isValid) => {
  expect(isValidTime(typed)).toBe(isValid);
});

test.each([
  ['phone', '+44 7700 900123', '•••• 0123'],
  ['phone', 'withheld', '••••'],
  ['email', 'jo.bloggs@example.com', 'jo•••'],
  ['username', 'a', 'a•••'],
])('a report hides the %s %j as %j', (type, value, shown) => {
  expect(flaggedIdentifierValue(type, value)).toBe(shown);
});

test('a search shows the beginning of a number, and other names in full', () => {
  expect(displayIdentifierValue('phone', '447700900123')).toBe('07700 ••• •••');
  expect(displayIdentifierValue('username', 'nightowl_dan')).toBe('nightowl_dan');
});
