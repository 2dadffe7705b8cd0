import type { ReadText } from '#/platform/native/notificationTexts';
import { mainDictionary, messengerDictionary } from './dictionaries';
import { readLanguage } from './LanguageProvider';
import { DEFAULT_LANG } from './languages';
import { createTranslate } from './translate';

const translateMain = createTranslate(mainDictionary);
const translateMessenger = createTranslate(messengerDictionary);

/** Texts for notifications, in the stored language: the app may run without any page. */
export const readPhoneText: ReadText = async (key, params) => {
  const language = await readLanguage().catch(() => DEFAULT_LANG);
  const translate = key.startsWith('messages.') ? translateMessenger : translateMain;
  return translate(language, key, params);
};
