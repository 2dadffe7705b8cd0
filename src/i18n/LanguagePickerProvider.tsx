/*
 * Shares with the components below it whether a language was confirmed, as a flag kept in storage.
 * The flag is read once after mounting, and until that has ended, picked is false without meaning
 * anything, so hydrated has to be looked at first.
 */
import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { ignoreFailure } from '#/base/inBackground';
import { storage } from '#/platform/storage';

/** Whether a language was ever confirmed on the first-run picker. */
export interface LanguagePickerContextValue {
  hydrated: boolean;
  picked: boolean;
  markPicked(): Promise<void>;
}

const KEY = 'lang.picked';

const LanguagePickerContext = createContext<LanguagePickerContextValue | null>(null);

export function LanguagePickerProvider({ children }: { children: ReactNode }) {
  const [hydrated, setHydrated] = useState(false);
  const [picked, setPicked] = useState(false);

  useEffect(() => {
    // A failed read counts as not picked, but still sets hydrated, so nobody waits forever. The
    // order matters: picked is set before hydrated.
    storage
      .get(KEY)
      .then((value) => {
        if (value === '1') setPicked(true);
      })
      .catch(ignoreFailure)
      .finally(() => setHydrated(true));
  }, []);

  // The state changes before the write and stays changed if that fails; the flag is then missing
  // at the next start.
  const markPicked = async () => {
    setPicked(true);
    await storage.set(KEY, '1').catch(ignoreFailure);
  };
  return <LanguagePickerContext value={{ hydrated, picked, markPicked }}>{children}</LanguagePickerContext>;
}

export function useLanguagePicker(): LanguagePickerContextValue {
  const value = useContext(LanguagePickerContext);
  if (!value) throw new Error('useLanguagePicker must be used within a LanguagePickerProvider');
  return value;
}
