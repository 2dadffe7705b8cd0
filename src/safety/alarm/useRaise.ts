import { CommonActions, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { navigationRef, openRoute } from '#/app';
import { type RaiseOutcome, raise } from './raise';

/** Raises the alarm for a page that then gives way to the alarm's status, even if the user has left it by then. */
export function useRaise(checkinId?: string) {
  const { token } = useAuth();
  const { key } = useRoute();
  const [isRaising, setRaising] = useState(false);

  const start = async () => {
    if (!token || isRaising) return;
    setRaising(true);
    showStatus(await raise(token, checkinId), key);
  };
  return { isRaising, start };
}

/** Puts the status on top and takes the page that has raised the alarm out from wherever it is by now. */
function showStatus(params: RaiseOutcome, pageKey: string) {
  if (!navigationRef.isReady()) return openRoute('AlarmTruth', params);
  navigationRef.dispatch((state) => {
    const others = state.routes.filter(({ key, name }) => key !== pageKey && name !== 'AlarmTruth');
    return CommonActions.reset({ ...state, routes: [...others, { name: 'AlarmTruth', params }], index: others.length });
  });
}
