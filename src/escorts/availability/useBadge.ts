import { type RouteProp, useRoute } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { useAuth } from '#/api/AuthProvider';
import type { Change } from '#/api/outcome';
import { useT } from '#/i18n';
import { type RootParamList, useStack } from '#/navigation';
import { useChange, useLoaded } from '#/ui/loading';
import { showToast } from '#/ui/toast';
import { endLive, getLive, type LiveState, setLive } from '../client';

/** The state of the "Available now" badge, and the calls that change it. */
export function useBadge() {
  const t = useT();
  const { token } = useAuth();
  const { navigation } = useStack();
  const { renew } = useRoute<RouteProp<RootParamList, 'EscortsAvailability'>>().params ?? {};
  const badge = useLoaded(getLive);
  const on = useChange();
  const off = useChange();
  // A tap on the reminder waits for no other change.
  const renewal = useChange();

  async function change({ make }: ReturnType<typeof useChange>, made: Change<LiveState>, done?: string) {
    const outcome = await make(made, badge.value?.expiresAt ?? '');
    if (outcome?.end === 'done') {
      badge.put(outcome.answer);
      if (done) showToast(done);
    } else if (outcome) {
      showToast(outcome.error.message);
      void badge.reload();
    }
  }

  const renewNow = useEffectEvent(() => void change(renewal, setLive(token, badge.value), t('escortsListing.renewed')));
  useEffect(() => {
    if (!renew) return;
    navigation.setParams({ renew: undefined });
    renewNow();
  }, [navigation, renew]);

  return {
    ...badge,
    busy: on.isBusy || renewal.isBusy ? ('on' as const) : off.isBusy ? ('off' as const) : null,
    switchOn: () => change(on, setLive(token, badge.value)),
    switchOff: () => change(off, endLive(token)),
  };
}
