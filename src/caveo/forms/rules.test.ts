import { translate } from '#/i18n';
import { mainDictionary } from '#/i18n/dictionaries';
import { RED_FLAG_CATEGORIES } from '../vocabulary';
import { afterSending, openDraft } from './drafts';
import {
  factKey,
  factLabel,
  factsForCategories,
  groupedFactsForCategories,
  OTHER_FACT,
  QUICK_FACTS,
} from './quickFacts';
import {
  complaintOf,
  EMPTY_GREEN_FLAG,
  EMPTY_RED_FLAG,
  greenFlagInput,
  greenFlagProblem,
  redFlagInput,
  redFlagProblem,
  typeFigures,
} from './rules';
import { countWords } from './words';

const WORDS = Array.from({ length: 20 }, (_, index) => `word${index}`).join(' ');

const RED = {
  ...EMPTY_RED_FLAG,
  value: ' +44 7700-900 123 ',
  categories: ['refused_to_pay', 'time_waster'],
  facts: ['Repeated no-shows', OTHER_FACT],
  details: `  ${WORDS}\nand more `,
};

const GREEN = {
  ...EMPTY_GREEN_FLAG,
  value: '07700 900456',
  categories: ['punctual', 'paid_in_full'],
  location: ' Leeds ',
  date: '07/03/2026',
  time: '21:30',
  details: ' Kind. ',
};

test.each([
  [{ value: ' ' }, 'activelabel_is_required'],
  [{ value: '+44 (0)7700 900123' }, 'please_enter_a_valid_phone'],
  [{ value: '0701 234 567' }, null],
  [{ value: '141 07700 900123' }, null],
  [{ type: 'email', value: 'a@bc' }, 'please_enter_a_valid_email'],
  [{ type: 'email', value: 'a b@c.d' }, 'please_enter_a_valid_email'],
  [{ type: 'email', value: 'a@b.c' }, null],
  [{ type: 'username', value: ' a ' }, 'please_enter_a_valid_username'],
  [{ categories: ['time_waster'], facts: [] }, 'please_select_exactly_two_categories'],
  [{ facts: [OTHER_FACT], details: '' }, 'tick_at_least_two_quick'],
  [{ details: WORDS.replace(' ', '') }, 'please_write_at_least_20'],
  [{ date: '7/3/2025' }, 'please_enter_the_date_as'],
  [{ date: '31/02/2025', time: '9:30' }, 'please_enter_the_date_as'],
  [{ date: '31/02/2025', details: '' }, 'please_write_at_least_20'],
  [{ time: '24:00' }, 'please_enter_the_time_as'],
  [{ date: ' ', time: ' ' }, null],
] as const)('a red flag with %j breaks the rule %j', (changes, key) => {
  expect(redFlagProblem({ ...RED, ...changes } as typeof RED)?.key ?? null).toBe(key && `reportForm.${key}`);
});

test.each([
  [{ categories: [], location: '' }, 'please_select_at_least_one'],
  [{ location: ' ', date: 'soon' }, 'city_or_area_is_required'],
  [{ date: '', time: '' }, 'date_of_the_meeting_is'],
  [{ date: '7/3/26' }, 'please_enter_the_date_as'],
  [{ time: '' }, 'time_of_the_meeting_is'],
  [{ time: '9:30' }, 'please_enter_the_time_as'],
  [{ details: ' \n ' }, 'a_short_note_is_required'],
  [{ details: 'Kind.' }, null],
])('a green flag with %j breaks the rule %j', (changes, key) => {
  expect(greenFlagProblem({ ...GREEN, ...changes })?.key ?? null).toBe(key && `greenFlagForm.${key}`);
});

test('a flag about somebody else leaves what was begun behind it, and what holds only a number goes', () => {
  const begun = { ...EMPTY_GREEN_FLAG, value: '07700 900123', details: 'He was' };
  const touched = { ...EMPTY_GREEN_FLAG, value: '07700 900234' };
  const drafts = openDraft([touched, begun], EMPTY_GREEN_FLAG, { type: 'phone', value: '07700 900456' });
  expect(drafts.map(({ value }) => value)).toEqual(['07700 900456', '07700 900123']);
  expect(openDraft(drafts, EMPTY_GREEN_FLAG, begun)).toEqual([begun]);
});

test('a flag from the search takes up what was written about the same client, or about nobody yet', () => {
  const unnamed = { ...EMPTY_GREEN_FLAG, details: 'He was' };
  const other = { ...EMPTY_GREEN_FLAG, value: '07700 900456', details: 'Kind' };
  const searched = { type: 'phone', value: '+447700900123' } as const;
  const drafts = openDraft([other, unnamed], EMPTY_GREEN_FLAG, searched);
  expect(drafts).toEqual([{ ...unnamed, ...searched }, other]);
  expect(openDraft(drafts, EMPTY_GREEN_FLAG, { type: 'phone', value: '07700 900123' })[0]?.details).toBe('He was');
  // Once it is sent the form is empty, and the other one waits behind it.
  expect(afterSending(drafts, EMPTY_GREEN_FLAG, { type: 'phone', value: '07700 900123' })).toEqual([
    EMPTY_GREEN_FLAG,
    other,
  ]);
});

test('a red flag travels with its second category and its facts in English, then the member’s words', () => {
  expect(redFlagInput({ ...RED, date: '07/03/2025', time: ' 23:59 ' })).toEqual({
    identifierType: 'phone',
    identifierValue: '+44 7700-900 123',
    category: 'refused_to_pay',
    location: undefined,
    incidentDate: '2025-03-07',
    incidentTime: '23:59',
    details: `Also: Time Waster (no-show, last minute cancel)\n• Repeated no-shows\n• Other\n${WORDS}\nand more`,
    photos: [],
  });
});

test('a green flag keeps its categories in the order in which they were chosen', () => {
  expect(greenFlagInput(GREEN)).toEqual({
    identifierType: 'phone',
    identifierValue: '07700 900456',
    categories: ['punctual', 'paid_in_full'],
    location: 'Leeds',
    incidentDate: '2026-03-07',
    incidentTime: '21:30',
    details: 'Kind.',
  });
});

test.each([
  ['  two   words ', 2],
  ['', 0],
  // "He took my money and ran away down the stairs", without a space.
  ['เขาเอาเงินของฉันไปแล้ววิ่งหนีลงบันได', 9],
  ['เขาชื่อ Dan ครับ', 4],
])('%j has about %d words', (text, count) => {
  expect(countWords(text)).toBe(count);
});

test('the facts follow the categories, and "Other" follows them all', () => {
  expect(factsForCategories([])).toEqual([]);
  expect(factsForCategories(['underage_concern'])).toEqual([OTHER_FACT]);
  expect(factsForCategories(['robbery_theft', 'robbery_theft'])).toEqual(QUICK_FACTS.robbery_theft);
  expect(groupedFactsForCategories(['underage_concern', 'time_waster']).map(({ category }) => category)).toEqual([
    'time_waster',
  ]);
});

test('every fact of every category is written in every language', () => {
  expect(Object.keys(QUICK_FACTS)).toEqual(RED_FLAG_CATEGORIES.map(({ slug }) => slug));
  for (const fact of Object.values(QUICK_FACTS).flat()) {
    expect(translate('en', factKey(fact))).toBe(fact);
    for (const texts of Object.values(mainDictionary)) expect(texts).toHaveProperty([factKey(fact)]);
  }
  expect(factLabel('Fell asleep', (key) => key)).toBe('Fell asleep');
});

test.each([
  ['/', '0', '07', '07/'],
  ['/', '07/0', '07/03', '07/03/'],
  ['/', '07/', '07', '07'],
  ['/', '07', '070', '07/0'],
  ['/', '07/03', '07/032', '07/03/2'],
  ['/', '07/', '07//', '07/'],
  ['/', '', '07/03/2025', '07/03/2025'],
  [':', '2', '23', '23:'],
  [':', '23', '235', '23:5'],
  // The phone has dropped the separators, because the next figure was typed before they were drawn.
  ['/', '15/06/202', '15062026', '15/06/2026'],
  [':', '21:3', '2130', '21:30'],
  ['/', '15/06/2026', '125/06/2026', '125/06/2026'],
] as const)('typing sets the separator %j: %j, then %j, shows %j', (separator, before, next, shown) => {
  expect(typeFigures(separator, before, next)).toBe(shown);
});

test.each([
  [
    { fieldErrors: { a: [], incidentDate: ['Too late.', 'Very.'] }, formErrors: ['All wrong.'] },
    { message: 'Too late.', field: 'date' },
  ],
  [{ fieldErrors: { b: ['B is wrong.'] } }, { message: 'B is wrong.' }],
  [{ fieldErrors: {}, formErrors: ['All wrong.'] }, { message: 'All wrong.' }],
  [{ field: 'reason' }, null],
  [null, null],
])('of %j the form says %j', (details, complaint) => {
  expect(complaintOf(details)).toEqual(complaint);
});
