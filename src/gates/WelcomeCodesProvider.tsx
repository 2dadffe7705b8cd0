import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { inBackground } from '#/base/inBackground';
import { type Acceptance, acceptanceOf, isAcceptanceCurrent, loadAcceptance, storeAcceptance } from './acceptance';
import { useUpdate } from './UpdateProvider';
import { WELCOME_CODES, WELCOME_KEYS, type WelcomeKey } from './welcomeCodes';

interface WelcomeCodesContextValue {
  hydrated: boolean;
  isAccepted(key: WelcomeKey): boolean;
  accept(key: WelcomeKey): void;
}

type Acceptances = Partial<Record<WelcomeKey, Acceptance | null>>;

const WelcomeCodesContext = createContext<WelcomeCodesContextValue | null>(null);

async function loadAll(): Promise<Acceptances> {
  const entries = WELCOME_KEYS.map(async (key) => [key, await loadAcceptance(WELCOME_CODES[key].storageKey)]);
  return Object.fromEntries(await Promise.all(entries));
}

/** Which sub-apps' rules were accepted on this phone, by any user. */
export function WelcomeCodesProvider({ children }: { children: ReactNode }) {
  const { release } = useUpdate();
  const [hydrated, setHydrated] = useState(false);
  const [acceptances, setAcceptances] = useState<Acceptances>({});

  useEffect(() => {
    void loadAll().then((stored) => {
      setAcceptances(stored);
      setHydrated(true);
    });
  }, []);

  const value: WelcomeCodesContextValue = {
    hydrated,
    isAccepted: (key) => isAcceptanceCurrent(acceptances[key], WELCOME_CODES[key].version, release),
    accept(key) {
      const given = acceptanceOf(WELCOME_CODES[key].version);
      setAcceptances((current) => ({ ...current, [key]: given }));
      inBackground(storeAcceptance(WELCOME_CODES[key].storageKey, given));
    },
  };
  return <WelcomeCodesContext value={value}>{children}</WelcomeCodesContext>;
}

export function useWelcomeCodes(): WelcomeCodesContextValue {
  const value = useContext(WelcomeCodesContext);
  if (!value) throw new Error('useWelcomeCodes must be used within a WelcomeCodesProvider');
  return value;
}
