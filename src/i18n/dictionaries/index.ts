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

/**
 * English is complete; a key that another language lacks is shown in English. Each language is read when it is first
 * asked for: a start needs one or two of them.
 */
export const mainDictionary: Dictionaries = {
  get en() {
    return mainEn;
  },
  get pt() {
    return mainPt;
  },
  get es() {
    return mainEs;
  },
  get th() {
    return mainTh;
  },
};

/** The messenger's own texts: every language holds every key. */
export const messengerDictionary: Dictionaries = {
  get en() {
    return messengerEn;
  },
  get pt() {
    return messengerPt;
  },
  get es() {
    return messengerEs;
  },
  get th() {
    return messengerTh;
  },
};
