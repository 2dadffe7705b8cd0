import { useLayoutEffect, useRef, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { type Gate, gateFor, useDisclaimer, useUpdate } from '#/gates';
import { useLanguagePicker } from '#/i18n';
import { deafSecond, front, holds, opensNow, routeRequests } from '#/navigation';
import { useSafetyNeedsApp } from '#/safety';
import { useAppLock } from '#/ui/lock';
import { useSteadyUnderFinger } from './useSteadyUnderFinger';

/**
 * The gate that is up, or null. The forced update and the lock of a renewed session wait until nothing weightier needs the
 * app.
 */
export function useGate(isStarting: boolean): Gate | null {
  const { token, dobRequired } = useAuth();
  const { forceUpdate } = useUpdate();
  const language = useLanguagePicker();
  const disclaimer = useDisclaimer();
  const lock = useAppLock();
  const hasSession = token !== null;

  const behind = useSyncExternalStore(front.subscribe, front.behindGates);
  const awaited = useSyncExternalStore(routeRequests.subscribe, () => routeRequests.weightiest(hasSession));
  const isRaising = useSyncExternalStore(holds.subscribe, holds.isUnderWay);
  const mayCover = [behind, awaited].every((level) => opensNow({ level: 'update' }, { level }, isRaising));
  const safetyNeedsApp = useSafetyNeedsApp(forceUpdate);
  // The session has ended, and with it the circle: the 999 card comes before the gates of a new sign-in.
  const isEmergency = !hasSession && (isRaising || behind === 'safety' || awaited === 'safety');

  const gate = useSteadyUnderFinger(
    gateFor({
      isLoading: isStarting,
      hasSession,
      forceUpdate: forceUpdate && mayCover && !safetyNeedsApp,
      languagePicked: language.picked || isEmergency,
      disclaimerAccepted: disclaimer.accepted || isEmergency,
      needsPinSetup: lock.needsPinSetup,
      isLocked: lock.isLocked && (mayCover || !lock.canWait),
      dobRequired,
    }),
  );

  const level = gate === 'update' || (gate === 'lock' && lock.canWait) ? 'update' : 'lock';
  const before = useRef(gate);
  useLayoutEffect(() => {
    front.tell({ gate: gate && level });
    if (gate && before.current === null) deafSecond.begin();
    if (!gate && before.current) deafSecond.end();
    before.current = gate;
  }, [gate, level]);
  return gate;
}
