import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { inBackground } from '#/inBackground';
import { storage } from '#/platform/storage';

const KEY = 'notif.optin.dismissed.v1';

/** Whether this phone's user has put the invitation to allow notifications away: for good, whoever signs in. */
export function useOptInCard() {
  const [isDismissed, setDismissed] = useState(true);

  useFocusEffect(
    useCallback(() => {
      storage.get(KEY).then(
        (stored) => setDismissed(stored === '1'),
        () => setDismissed(false),
      );
    }, []),
  );

  function dismiss() {
    setDismissed(true);
    inBackground(storage.set(KEY, '1'));
  }

  return { isDismissed, dismiss };
}
