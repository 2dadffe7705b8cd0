import type { LanguageId } from '../languages';
import type { Dictionary } from '../translate';
import type mainEn from './main/en.json';
import type messengerEn from './messenger/en.json';

export type MainKey = keyof typeof mainEn;
export type MessengerKey = keyof typeof messengerEn;

type Dictionaries = Readonly<Record<LanguageId, Dictionary>>;

/**
 * English is complete; a key that another language lacks is shown in English. Each language is loaded when it is
 * first asked for: a start needs one or two of them. An `import` of a JSON file would load it at once.
 */
export const mainDictionary: Dictionaries = {
  get en() {
    return require('./main/en.json');
  },
  get pt() {
    return require('./main/pt.json');
  },
  get es() {
    return require('./main/es.json');
  },
  get th() {
    return require('./main/th.json');
  },
};

/** The messenger's own texts: every language holds every key. */
export const messengerDictionary: Dictionaries = {
  get en() {
    return require('./messenger/en.json');
  },
  get pt() {
    return require('./messenger/pt.json');
  },
  get es() {
    return require('./messenger/es.json');
  },
  get th() {
    return require('./messenger/th.json');
  },
};
