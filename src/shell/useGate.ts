import { useLayoutEffect, useRef, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { type Gate, gateFor, useDisclaimer, useUpdate } from '#/gates';
import { useLanguagePicker } from '#/i18n';
import { deafSecond, holds, order, routeRequests } from '#/navigation';
import { useSafetyNeedsApp } from '#/safety';
import { useAppLock } from '#/ui/lock';
import { useSteadyUnderFinger } from './useSteadyUnderFinger';

/** The gate that is up, or null. */
export function useGate(isStarting: boolean): Gate | null {
  const { token, dobRequired } = useAuth();
  const { forceUpdate } = useUpdate();
  const language = useLanguagePicker();
  const disclaimer = useDisclaimer();
  const lock = useAppLock();
  const hasSession = token !== null;

  const inSight = useSyncExternalStore(order.subscribe, () => order.get().inSight);
  // When the session ends, the page of her own alarm gives way to the emergency number.
  const isAlarmPage = useSyncExternalStore(order.subscribe, () => order.page()?.name === 'AlarmTruth');
  const isHoldUnderWay = useSyncExternalStore(holds.subscribe, holds.isUnderWay);
  const isAwaited = useSyncExternalStore(routeRequests.subscribe, routeRequests.needApp);
  const safetyNeedsApp = useSafetyNeedsApp(forceUpdate);

  const gate = useSteadyUnderFinger(
    gateFor({
      isLoading: isStarting,
      hasSession,
      // Without a session the page of a check-in would otherwise stay for ever.
      needsApp:
        isHoldUnderWay || isAwaited || inSight === 'urgent' || (hasSession ? inSight === 'safety' : isAlarmPage),
      forceUpdate: forceUpdate && !safetyNeedsApp,
      languagePicked: language.picked,
      disclaimerAccepted: disclaimer.accepted,
      needsPinSetup: lock.needsPinSetup,
      isLocked: lock.isLocked,
      canLockWait: lock.canWait,
      dobRequired,
    }),
  );

  const before = useRef(gate);
  useLayoutEffect(() => {
    if (gate && before.current === null) deafSecond.begin();
    if (!gate && before.current) deafSecond.end();
    before.current = gate;
  }, [gate]);
  return gate;
}
