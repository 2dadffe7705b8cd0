import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { inBackground } from '#/base/inBackground';
import { storage } from '#/platform/storage';

const KEY = 'notif.optin.dismissed.v1';

/** Whether the invitation to allow notifications was dismissed on this phone. That holds for every account. */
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
