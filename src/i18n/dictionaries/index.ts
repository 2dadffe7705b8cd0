import type { LanguageId } from '../languages';
import type { Dictionary } from '../translate';
import mainEn from './main/en.json';
import mainEs from './main/es.json';
import mainPt from './main/pt.json';
import mainTh from './main/th.json';
import messengerEn from './messenger/en.json';
import messengerEs from './messenger/es.json';
import messengerPt from './messenger/pt.json';
import messengerTh from './messenger/th.json';

export type MainKey = keyof typeof mainEn;
export type MessengerKey = keyof typeof messengerEn;

type Dictionaries = Readonly<Record<LanguageId, Dictionary>>;

/** English is complete; a key that another language lacks is shown in English. */
export const mainDictionary: Dictionaries = { en: mainEn, pt: mainPt, es: mainEs, th: mainTh };

/** The messenger's own texts: every language holds every key. */
export const messengerDictionary: Dictionaries = {
  en: messengerEn,
  pt: messengerPt,
  es: messengerEs,
  th: messengerTh,
};
