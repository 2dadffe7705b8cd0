import { useContext } from 'react';
import { createTranslate, DEFAULT_LANG, localeOf, type TranslateParams } from '#/i18n';
import { type MessengerKey, messengerDictionary } from '#/i18n/dictionaries';
import { TileContext } from '../seams/tileSeams';

export { DEFAULT_LANG, SUPPORTED } from '#/i18n';

export const translate = createTranslate(messengerDictionary);

/** A key of the messenger's dictionaries, or what a pair of plural forms has in common. */
export type MessagesKey =
  MessengerKey | (MessengerKey extends infer Key ? (Key extends `${infer Base}_other` ? Base : never) : never);

export type Translate = (key: MessagesKey, params?: TranslateParams) => string;

const bound = new Map<string, Translate>();

/** The same function for the same language, so that screens may keep it. */
function boundTo(lang: string): Translate {
  const known = bound.get(lang);
  if (known) return known;
  const t: Translate = (key, params) => translate(lang, key, params);
  bound.set(lang, t);
  return t;
}

/** The language that the main app has chosen. */
export const useLang = (): string => useContext(TileContext).lang ?? DEFAULT_LANG;

export const useT = (): Translate => boundTo(useLang());

function format(time: number, lang: string, fields: Intl.DateTimeFormatOptions): string {
  const date = new Date(time);
  for (const tag of [localeOf(lang), 'en-GB']) {
    try {
      return date.toLocaleDateString(tag, fields);
    } catch {
      // A phone may lack the language's data: the next one is tried.
    }
  }
  return date.toDateString();
}

export const fmtDayMonth = (time: number, lang: string) => format(time, lang, { day: 'numeric', month: 'long' });
export const fmtDate = (time: number, lang: string) =>
  format(time, lang, { day: 'numeric', month: 'long', year: 'numeric' });
export const fmtDayMonthShort = (time: number, lang: string) => format(time, lang, { day: 'numeric', month: 'short' });
export const fmtWeekday = (time: number, lang: string) => format(time, lang, { weekday: 'long' });
