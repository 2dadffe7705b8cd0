import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { onSessionLeft } from '#/api/sessionLeft';
import { storage } from '#/platform/storage';
import { type Acceptance, acceptanceOf, isAcceptanceCurrent, loadAcceptance, storeAcceptance } from './acceptance';
import { useUpdate } from './UpdateProvider';

const DISCLAIMER_VERSION = 1;
const KEY = 'kestrava_disclaimer_acceptance';

interface DisclaimerContextValue {
  hydrated: boolean;
  accepted: boolean;
  /** Takes effect at once; fails when it could not be stored, and then holds for this run only. */
  accept(): Promise<void>;
}

const DisclaimerContext = createContext<DisclaimerContextValue | null>(null);

export function DisclaimerProvider({ children }: { children: ReactNode }) {
  const { release } = useUpdate();
  const [hydrated, setHydrated] = useState(false);
  const [acceptance, setAcceptance] = useState<Acceptance | null>(null);

  useEffect(() => {
    loadAcceptance(KEY)
      .then(setAcceptance)
      .finally(() => setHydrated(true));
  }, []);

  // The next user accepts anew.
  useEffect(
    () =>
      onSessionLeft(() => {
        setAcceptance(null);
        return storage.remove(KEY);
      }),
    [],
  );

  const value: DisclaimerContextValue = {
    hydrated,
    accepted: isAcceptanceCurrent(acceptance, DISCLAIMER_VERSION, release),
    accept() {
      const given = acceptanceOf(DISCLAIMER_VERSION);
      setAcceptance(given);
      return storeAcceptance(KEY, given);
    },
  };
  return <DisclaimerContext value={value}>{children}</DisclaimerContext>;
}

export function useDisclaimer(): DisclaimerContextValue {
  const value = useContext(DisclaimerContext);
  if (!value) throw new Error('useDisclaimer must be used within a DisclaimerProvider');
  return value;
}
