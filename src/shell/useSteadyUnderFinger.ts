import { useEffect, useState, useSyncExternalStore } from 'react';
import { holds } from '#/navigation';

/** As long as a hold takes. After that the change is shown, even if a finger is still down. */
const LONGEST_MS = 2000;

/** Keeps a value that decides what the screen shows unchanged while a finger is holding something. */
export function useSteadyUnderFinger<Value>(next: Value): Value {
  const isHeld = useSyncExternalStore(holds.subscribe, holds.isUnderFinger);
  const [shown, setShown] = useState(next);
  const [isOverdue, setOverdue] = useState(false);
  const isWaiting = isHeld && !Object.is(shown, next);
  const isSteady = isWaiting && !isOverdue;

  useEffect(() => {
    if (!isWaiting) return setOverdue(false);
    const timer = setTimeout(() => setOverdue(true), LONGEST_MS);
    return () => clearTimeout(timer);
  }, [isWaiting]);

  if (isSteady) return shown;
  if (!Object.is(shown, next)) setShown(next);
  return next;
}
