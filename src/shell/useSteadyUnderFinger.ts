import { useEffect, useState, useSyncExternalStore } from 'react';
import { afterTouches, holds, SAFETY_HOLD_MS } from '#/navigation';
import { touchClock } from '#/platform/touchTime';

/** Just longer than a hold takes. After that the change is shown, even if a finger is still down. */
const LONGEST_MS = SAFETY_HOLD_MS + 100;

/** Keeps a value that decides what the screen shows unchanged while a finger is holding something. */
export function useSteadyUnderFinger<Value>(next: Value): Value {
  const isHeld = useSyncExternalStore(holds.subscribe, holds.isUnderFinger);
  const [shown, setShown] = useState(next);
  const [isOverdue, setOverdue] = useState(false);
  const isWaiting = isHeld && !Object.is(shown, next);
  const isSteady = isWaiting && !isOverdue;

  useEffect(() => {
    if (!isWaiting) return setOverdue(false);
    // In a busy app a hold completes late. This waits in the same way, so that it cannot come first.
    return afterTouches(touchClock(), LONGEST_MS, () => setOverdue(true));
  }, [isWaiting]);

  if (isSteady) return shown;
  if (!Object.is(shown, next)) setShown(next);
  return next;
}
