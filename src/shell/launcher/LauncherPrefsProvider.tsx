import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { ignoreFailure } from '#/base/inBackground';
import { storage } from '#/platform/storage';

type LauncherViewMode = 'icon' | 'list';

interface LauncherPrefs {
  viewMode: LauncherViewMode;
  /** Takes effect at once; rejects when it could not be stored for the next start. */
  setViewMode(mode: LauncherViewMode): Promise<void>;
}

const KEY = 'kestrava_launcher_view_mode';

const LauncherPrefsContext = createContext<LauncherPrefs | null>(null);

export function useLauncherPrefs(): LauncherPrefs {
  const value = useContext(LauncherPrefsContext);
  if (!value) throw new Error('useLauncherPrefs must be used within a LauncherPrefsProvider');
  return value;
}

export function LauncherPrefsProvider({ children }: { children: ReactNode }) {
  const [chosen, setChosen] = useState<LauncherViewMode | null>(null);
  const [stored, setStored] = useState<LauncherViewMode>('icon');

  useEffect(() => {
    storage.get(KEY).then((mode) => {
      if (mode === 'icon' || mode === 'list') setStored(mode);
    }, ignoreFailure);
  }, []);

  const setViewMode = async (mode: LauncherViewMode) => {
    setChosen(mode);
    await storage.set(KEY, mode);
  };
  return <LauncherPrefsContext value={{ viewMode: chosen ?? stored, setViewMode }}>{children}</LauncherPrefsContext>;
}
