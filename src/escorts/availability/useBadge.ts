import { type RouteProp, useRoute } from '@react-navigation/native';
import { useEffect, useEffectEvent, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { messageOf } from '#/api/http';
import { useT } from '#/i18n';
import { type RootParamList, useStack } from '#/navigation';
import { useLoaded } from '#/ui/loading';
import { showToast } from '#/ui/toast';
import { endLive, getLive, type LiveState, setLive } from '../client';
import { confirmed } from '../confirmed';

/** The last reminder tap that extended the badge. After the app lock, the page is opened again for the same tap. */
let lastTap: number | undefined;

/** The state of the "Available now" badge, and the calls that change it. */
export function useBadge() {
  const t = useT();
  const { token } = useAuth();
  const { navigation } = useStack();
  const { renew, tap } = useRoute<RouteProp<RootParamList, 'EscortsAvailability'>>().params ?? {};
  const badge = useLoaded(getLive);
  const [busy, setBusy] = useState<'on' | 'off' | null>(null);

  async function change(action: 'on' | 'off', call: () => Promise<LiveState>, done?: string) {
    setBusy(action);
    const before = badge.value;
    const wasTaken = async () => {
      const now = await badge.lookUp();
      if (!now || !before) return false;
      return action === 'on' ? now.live && now.expiresAt !== before.expiresAt : !now.live;
    };
    await confirmed(call().then(badge.put), wasTaken).then(
      () => done && showToast(done),
      (error: unknown) => showToast(messageOf(error)),
    );
    setBusy(null);
  }

  const renewOnce = useEffectEvent(() => {
    if (tap !== undefined && tap === lastTap) return;
    lastTap = tap;
    void change('on', () => setLive(token), t('escortsListing.renewed'));
  });
  useEffect(() => {
    if (!renew) return;
    navigation.setParams({ renew: undefined, tap: undefined });
    renewOnce();
  }, [navigation, renew, tap]);

  return {
    ...badge,
    busy,
    switchOn: () => change('on', () => setLive(token)),
    switchOff: () => change('off', () => endLive(token).then(() => ({ live: false }))),
  };
}
