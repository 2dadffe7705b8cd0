import { inBackground } from '#/base/inBackground';
import { LANGUAGES, type LanguageId } from '#/i18n';
import type { ValueName } from '#/platform/kept';
import { storage } from '#/platform/storage';

/** The language of one part of the guide: the app's, until the user picks one. */
const choice = (key: ValueName) => ({
  async get(appLang: LanguageId): Promise<LanguageId> {
    const stored = await storage.get(key).catch(() => null);
    return LANGUAGES.find(({ id }) => id === stored)?.id ?? appLang;
  },
  set: (lang: LanguageId) => inBackground(storage.set(key, lang)),
});

export const { get: getGuideLang, set: setGuideLang } = choice('guide.guideLang');
export const { get: getTourLang, set: setTourLang } = choice('guide.tourLang');
