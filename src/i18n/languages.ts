import { localeTag } from '#/platform/locale';

/** `voice` narrates the guided tour. */
export const LANGUAGES = [
  { id: 'en', label: 'English', native: 'English', locale: 'en-GB', flag: '🇬🇧', voice: 'Wren' },
  { id: 'pt', label: 'Portuguese', native: 'Português', locale: 'pt-PT', flag: '🇧🇷', voice: 'Lina' },
  { id: 'es', label: 'Spanish', native: 'Español', locale: 'es-ES', flag: '🇪🇸', voice: 'Sol' },
  { id: 'th', label: 'Thai', native: 'ไทย', locale: 'th-TH', flag: '🇹🇭', voice: 'Mali' },
] as const;

export type LanguageId = (typeof LANGUAGES)[number]['id'];

export const SUPPORTED: readonly string[] = LANGUAGES.map(({ id }) => id);
export const DEFAULT_LANG: LanguageId = 'en';

/** How dates are written in this language. */
export const localeOf = (lang: string): string => LANGUAGES.find(({ id }) => id === lang)?.locale ?? 'en-GB';

/** The supported language that a locale tag names ("pt-BR", "th_TH"), or null. */
export function languageOf(locale: string | null | undefined): LanguageId | null {
  const id = (locale ?? '').toLowerCase().split(/[-_]/)[0] ?? '';
  return SUPPORTED.includes(id) ? (id as LanguageId) : null;
}

export const normaliseLocale = (locale: string | null | undefined): LanguageId => languageOf(locale) ?? DEFAULT_LANG;

/** The phone's language where it is a supported one, else null. */
export function phoneLanguage(): LanguageId | null {
  try {
    return languageOf(localeTag());
  } catch {
    return null;
  }
}

export const deviceLang = (): LanguageId => phoneLanguage() ?? DEFAULT_LANG;
