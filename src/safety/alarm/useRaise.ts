import { CommonActions, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { navigationRef } from '#/navigation';
import { type RaiseOutcome, raise, showOutcome } from './raise';

/** Raises the alarm for a page that then gives way to the alarm's status, even if the user has left it by then. */
export function useRaise(checkinId?: string) {
  const { token } = useAuth();
  const { key } = useRoute();
  const [isRaising, setRaising] = useState(false);

  const start = async () => {
    if (!token || isRaising) return;
    setRaising(true);
    const outcome = await raise(token, checkinId);
    // A gate may come up now, or the messenger may lie over the page.
    showOutcome(outcome, outcome !== null && putInPlaceOf(key, outcome));
  };
  return { isRaising, start };
}

/** Going back from the status must not lead to a page that raises the alarm. False while a gate is up. */
function putInPlaceOf(pageKey: string, outcome: NonNullable<RaiseOutcome>) {
  if (!navigationRef.isReady()) return false;
  navigationRef.dispatch((state) => {
    const others = state.routes.filter(({ key, name }) => key !== pageKey && name !== 'AlarmTruth');
    const routes = [...others, { name: 'AlarmTruth', params: outcome }];
    return CommonActions.reset({ ...state, routes, index: others.length });
  });
  return true;
}
