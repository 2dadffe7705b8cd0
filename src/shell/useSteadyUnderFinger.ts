import { useEffect, useState, useSyncExternalStore } from 'react';
import { holds } from '#/navigation';

/** As long as a hold takes. After that the change is shown, even if a finger is still down. */
const LONGEST_MS = 2000;

const isSame = <Facts extends object>(one: Facts, other: Facts) =>
  Object.keys(one).every((name) => Object.is(one[name as keyof Facts], other[name as keyof Facts]));

/** Keeps the values that decide what the screen shows unchanged while a finger is holding something. */
export function useSteadyUnderFinger<Facts extends object>(next: Facts): Facts {
  const isHeld = useSyncExternalStore(holds.subscribe, holds.isUnderFinger);
  const [shown, setShown] = useState(next);
  const [isOverdue, setOverdue] = useState(false);
  const isWaiting = isHeld && !isSame(shown, next);
  const isSteady = isWaiting && !isOverdue;

  useEffect(() => {
    if (!isWaiting) return setOverdue(false);
    const timer = setTimeout(() => setOverdue(true), LONGEST_MS);
    return () => clearTimeout(timer);
  }, [isWaiting]);

  if (isSteady) return shown;
  if (!isSame(shown, next)) setShown(next);
  return next;
}
