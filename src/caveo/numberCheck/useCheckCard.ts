import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { isSessionOver } from '#/api/client';
import { useT } from '#/i18n';
import { useStack } from '#/navigation';
import { requestPhoneHistoryPermissions } from '#/platform/native/phoneHistory';
import { checkRecentContacts } from '../lookup';
import { isCheckOn, setCheckOn } from './checkSwitch';

/** The state of the check on the search page: switch, number of flagged contacts, and the way to turn it on. */
export function useCheckCard() {
  const { token } = useAuth();
  const { navigate } = useStack();
  const t = useT();
  const [isOn, setOn] = useState(false);
  const [flagged, setFlagged] = useState(0);
  const [isAsking, setAsking] = useState(false);
  const [error, setError] = useState<string | null>(null);

  useFocusEffect(
    useCallback(() => {
      let isCurrent = true;
      async function refresh() {
        const nowOn = await isCheckOn();
        if (!isCurrent) return;
        setOn(nowOn);
        if (!nowOn) return setFlagged(0);
        // After a failure the last warning stays.
        const check = await checkRecentContacts().catch(() => null);
        if (isCurrent && check) setFlagged(check.rows.filter(({ verdict }) => verdict.flagged).length);
      }
      void refresh();
      return () => {
        isCurrent = false;
      };
    }, []),
  );

  return {
    isOn,
    flagged,
    isAsking,
    error,
    open: () => (isOn ? navigate('CaveoTextsCalls') : setAsking(true)),
    close: () => setAsking(false),
    async turnOn() {
      setError(null);
      const { sms, callLog } = await requestPhoneHistoryPermissions();
      if (!sms || !callLog) return setError(t('caveoCheck.needs_both'));
      // The next member has not agreed to it.
      if (isSessionOver(token)) return;
      await setCheckOn(true);
      setOn(true);
      setAsking(false);
      navigate('CaveoTextsCalls');
    },
  };
}
