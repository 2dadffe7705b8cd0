/*
 * Holds the chosen language for the component tree and gives out a translate function bound to it.
 * At the start it reads the stored language, or takes the device's and stores that, and shows the
 * splash meanwhile. A later choice changes the state at once and is written in the background.
 */
import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { ignoreFailure, inBackground } from '#/base/inBackground';
import { markLanguage } from '#/platform/locale';
import { storage } from '#/platform/storage';
import { type MainKey, mainDictionary } from './dictionaries';
import { DEFAULT_LANG, deviceLang, LANGUAGES, type LanguageId } from './languages';
import { createTranslate, type TranslateParams } from './translate';

export const translate = createTranslate(mainDictionary);

/** A key of the dictionaries, or what a pair of plural forms has in common. A key built at run time needs a cast. */
export type TextKey =
  MainKey | (MainKey extends infer Key ? (Key extends `${infer Base}_other` ? Base : never) : never);
export type Translate = (key: TextKey, params?: TranslateParams) => string;

export interface LanguageContextValue {
  lang: LanguageId;
  setLang(id: string): void;
  t: Translate;
}

const KEY = 'kestrava_language';

const boundTo =
  (lang: string): Translate =>
  (key, params) =>
    translate(lang, key, params);

/**
 * Gives the id back only if it is in the list, so an unknown stored or chosen value becomes
 * undefined.
 */
const supported = (id: string | null) => LANGUAGES.find((language) => language.id === id)?.id;

/**
 * Without a provider above them, components get texts in the default language, and setting another
 * does nothing.
 */
const LanguageContext = createContext<LanguageContextValue>({
  lang: DEFAULT_LANG,
  setLang: () => {},
  t: boundTo(DEFAULT_LANG),
});

export const useLanguage = () => useContext(LanguageContext);
export const useT = () => useLanguage().t;

export async function readLanguage(): Promise<LanguageId> {
  const stored = supported(await storage.get(KEY));
  if (stored) return stored;
  const detected = deviceLang();
  // Once stored, the detected language wins over the device's at later starts. The caller does not
  // wait for the write.
  inBackground(storage.set(KEY, detected));
  return detected;
}

interface Props {
  children: ReactNode;
  /** Shown until the stored language is read, so that no screen draws in one that is about to change. */
  splash: ReactNode;
}

export function LanguageProvider({ children, splash }: Props) {
  const [lang, setLang] = useState<LanguageId>(DEFAULT_LANG);
  const [isRead, setRead] = useState(false);

  // If the read fails, the default language stays and the splash still goes away.
  useEffect(() => {
    readLanguage()
      .then(setLang)
      .catch(ignoreFailure)
      .finally(() => setRead(true));
  }, []);

  useEffect(() => markLanguage(lang), [lang]);

  // This return has to stay below the hooks, which React needs in the same order on each render.
  if (!isRead) return splash;

  const choose = (id: string) => {
    const next = supported(id);
    if (!next || next === lang) return;
    setLang(next);
    inBackground(storage.set(KEY, next));
  };
  return <LanguageContext value={{ lang, setLang: choose, t: boundTo(lang) }}>{children}</LanguageContext>;
}
