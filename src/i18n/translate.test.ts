import { languageOf } from './languages';
import { createTranslate } from './translate';

const translate = createTranslate({
  en: {
    name: '{name} needs help',
    report: 'Report',
    report_one: '{count} report',
    report_other: '{count} reports',
    braces: '{name} { name } {na-me} {}',
    only_here: 'English',
  },
  th: { report: 'รายงาน', report_other: '{count} รายงาน' },
});

test.each([
  ['en', 'report', { count: 1 }, '1 report'],
  ['en', 'report', { count: 0 }, '0 reports'],
  ['en', 'report', { count: 1.5 }, '1.5 reports'],
  ['en', 'report', { count: '1' }, 'Report'],
  ['en', 'report', undefined, 'Report'],
  ['th', 'report', { count: 2 }, '2 รายงาน'],
  // A language without the singular borrows the English one, although it has the plain text.
  ['th', 'report', { count: 1 }, '1 report'],
  ['th', 'only_here', undefined, 'English'],
  ['de', 'report', undefined, 'Report'],
  ['en', 'name', { name: '{count}', count: 3 }, '{count} needs help'],
  ['en', 'name', { name: null }, '{name} needs help'],
  ['en', 'name', undefined, '{name} needs help'],
  ['en', 'braces', { name: 'Noor' }, 'Noor { name } {na-me} {}'],
  ['en', 'nowhere', { count: 1 }, 'nowhere'],
  ['en', 'toString', undefined, 'toString'],
  ['constructor', 'report', undefined, 'Report'],
])('%s %s with %j: %s', (language, key, params, text) => {
  expect(translate(language, key, params)).toBe(text);
});

test('a parameter is one that the caller gave', () => {
  const inherited = createTranslate({ en: { odd: '{toString}' } });
  expect(inherited('en', 'odd', {})).toBe('{toString}');
});

test.each([
  ['pt-BR', 'pt'],
  ['th_TH', 'th'],
  ['EN', 'en'],
  ['zh-Hant-TW', null],
  ['', null],
  [undefined, null],
])('a phone set to %s speaks %s', (tag, language) => {
  expect(languageOf(tag)).toBe(language);
});
