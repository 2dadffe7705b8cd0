import { LANGUAGES } from '#/i18n';

/** The English name of the app's language: what to ask for on an English line. */
export const languageName = (lang: string): string => LANGUAGES.find(({ id }) => id === lang)?.label ?? 'English';
