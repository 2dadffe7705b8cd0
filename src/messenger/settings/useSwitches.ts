import { useEffect, useState } from 'react';
import { ignoreFailure, inBackground } from '#/base/inBackground';
import { useAuth } from '../chat/AuthProvider';
import { records } from '../core/recordStore';
import { rest } from '../core/rest';
import { createServerSwitch } from './serverSwitch';

/** A switch whose value is stored on this phone. On by default. */
export function useStoredSwitch(name: 'readReceipts' | 'typingIndicator' | 'screenshotProtection') {
  const [isOn, setOn] = useState<boolean>();
  useEffect(() => {
    // A change made while the stored value was being read is newer.
    records.loadPlain<boolean>(name).then((stored) => setOn((now) => now ?? stored !== false), ignoreFailure);
  }, [name]);
  const change = (on: boolean) => {
    setOn(on);
    inBackground(records.savePlain(name, on));
  };
  return [isOn ?? true, change] as const;
}

/** Whether people can find the user by the handle. The value is kept in the session record. */
export function useFindable() {
  const { auth, session } = useAuth();
  const [isBusy, setBusy] = useState(false);
  const [flip] = useState(() =>
    createServerSwitch({
      known: () => auth.get().session?.findable === true,
      show: auth.actions.applyFindable,
      change: (on) => rest.setFindable(auth.get().session?.session ?? '', on),
    }),
  );
  async function change(on: boolean) {
    setBusy(true);
    await flip(on);
    setBusy(false);
  }
  return { isFindable: session?.findable === true, isBusy, change: (on: boolean) => inBackground(change(on)) };
}

/** Whether others see the user's picture. */
export function usePhotoShown() {
  const { auth, session } = useAuth();
  const [flip] = useState(() =>
    createServerSwitch({
      known: () => auth.get().session?.photoShown !== false,
      show: auth.actions.applyPhotoShown,
      change: (on) => rest.setPhotoShown(auth.get().session?.session ?? '', on),
    }),
  );
  return [session?.photoShown !== false, (on: boolean) => inBackground(flip(on))] as const;
}
