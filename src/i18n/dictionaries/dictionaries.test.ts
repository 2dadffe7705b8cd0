/*
 * Compares the dictionaries with their English texts, so that a translation cannot lose a key, a
 * placeholder or a mark unnoticed. The shared checks run for both dictionaries and each language;
 * after them come rules for single languages and for texts that must stay English. Most checks
 * collect the offending entries and expect an empty list, so a failure names the texts at fault.
 */
import { config } from '#/base/config';
import englishOnly from './english-only.json';
import { mainDictionary, messengerDictionary } from './index';

const translations = ['pt', 'es', 'th'] as const;

/**
 * Keys listed as English only must be absent from the other main dictionaries. The messenger has
 * no such exceptions.
 */
const dictionaries = [
  { name: 'main', dictionary: mainDictionary, untranslated: new Set(englishOnly) },
  { name: 'messenger', dictionary: messengerDictionary, untranslated: new Set<string>() },
];

/**
 * Sorted, since a translation may change the order of its placeholders or numbers. Repeats still
 * count: one "{name}" is not equal to two.
 */
const found = (text: string, pattern: RegExp) => JSON.stringify((text.match(pattern) ?? []).sort());

describe.each(dictionaries)('the $name dictionary', ({ dictionary, untranslated }) => {
  const english = dictionary.en;

  test.each(['en', ...translations] as const)('%s has no empty text and no stray brace', (language) => {
    // Whole placeholders are taken out first, so any brace that is left belongs to none: "{name}"
    // passes, "{name" does not.
    const faulty = Object.entries(dictionary[language]).filter(
      ([, text]) => !text.trim() || /[{}]/.test(text.replace(/\{\w+\}/g, '')),
    );
    expect(faulty).toEqual([]);
  });

  describe.each(translations)('in %s', (language) => {
    test('holds exactly the keys that are translated', () => {
      const expected = Object.keys(english).filter((key) => !untranslated.has(key));
      expect(Object.keys(dictionary[language]).sort()).toEqual(expected.sort());
    });

    test.each([
      ['placeholders', /\{\w+\}/g],
      ['line breaks', /\n/g],
      ['numbers', /\d+/g],
      ['marks', /^(?:⚠️|⚄|✓|‹) | ›$|(?:^| )· |[✕×@…“”]/gu],
      ['names', /Kestrava|Caveo|Ovelo|Dar Ozor|Vendry/g],
      // Some texts are pieces that a screen joins to the one before.
      ['joints', /^(?=[ ,])|\s$/g],
    ])('keeps the %s of the English texts', (_, pattern) => {
      const changed = Object.entries(dictionary[language]).filter(
        ([key, text]) => found(text, pattern) !== found(english[key] ?? '', pattern),
      );
      expect(changed).toEqual([]);
    });
  });

  test('Spanish opens each question and exclamation', () => {
    // Compares counts, not positions. A text without such marks gives undefined on both sides and
    // passes.
    const unopened = Object.entries(dictionary.es).filter(
      ([, text]) => text.match(/[?!]/g)?.length !== text.match(/[¿¡]/g)?.length,
    );
    expect(unopened).toEqual([]);
  });
});

test.each(translations)('what is said or shown to the police stays English in %s', (language) => {
  const { en, [language]: texts } = mainDictionary;
  for (const key of ['nnn.appeal_danger', 'nnn.appeal_send_police', 'drill.word_police', 'drill.word_help']) {
    expect(texts[key]).toBe(en[key]);
  }
  // The spoken hint may be worded in the reader's language, but the sound it quotes has to be the
  // English one.
  expect(texts['nnn.say_police']).toContain('“puh-LEESS”');
  expect(texts['nnn.say_help']).toContain('“help”');
  expect(texts['drill.say_police']).toBe('puh-LEESS');
  expect(texts['drill.say_help']).toBe('help');
});

test('no text holds an address: support has the one that the build names', () => {
  const texts = Object.values({ ...mainDictionary.en, ...messengerDictionary.en });
  expect(texts.filter((text) => text.includes(config.supportEmail))).toEqual([]);
});

describe('the Thai messenger', () => {
  const texts = Object.entries(messengerDictionary.th);

  test('has no full stop, and Latin letters only in names', () => {
    // Placeholders and the permitted names are removed before the search, as both hold Latin
    // letters.
    const foreign = texts.filter(([, text]) => /[.A-Za-z]/.test(text.replace(/\{\w+\}|Kestrava|@remy_t|IP/g, '')));
    expect(foreign).toEqual([]);
  });

  test('says one and many alike', () => {
    const differing = texts.filter(([key, text]) => {
      // A key without the ending finds itself here and is dropped by the next check; a plural
      // without a singular is passed over.
      const singular = messengerDictionary.th[key.replace(/_other$/, '_one')];
      return singular !== undefined && key.endsWith('_other') && singular !== text;
    });
    expect(differing).toEqual([]);
  });
});
