/** Named values for one lookup. A numeric `count` also chooses the plural form. */
export type TranslateParams = Record<string, string | number | null | undefined>;

export type Dictionary = Readonly<Record<string, string>>;

const entry = (dictionary: Dictionary | undefined, key: string): string | undefined =>
  dictionary && Object.hasOwn(dictionary, key) ? dictionary[key] : undefined;

/** The lookup over one family of dictionaries; English answers where a language has no text, else the key itself. */
export function createTranslate(dictionaries: Readonly<Record<string, Dictionary>>) {
  return function translate(lang: string, key: string, params?: TranslateParams): string {
    const own = Object.hasOwn(dictionaries, lang) ? dictionaries[lang] : undefined;
    const find = (wanted: string) => entry(own, wanted) ?? entry(dictionaries.en, wanted);
    const plural = typeof params?.count === 'number' ? `${key}${params.count === 1 ? '_one' : '_other'}` : null;
    const text = (plural !== null ? find(plural) : undefined) ?? find(key) ?? key;
    return params ? fill(text, params) : text;
  };
}

const fill = (text: string, params: TranslateParams) =>
  text.replace(/\{(\w+)\}/g, (placeholder, name: string) => {
    const value = Object.hasOwn(params, name) ? params[name] : null;
    return value == null ? placeholder : String(value);
  });
