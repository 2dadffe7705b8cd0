import { useEffect, useState, useSyncExternalStore } from 'react';
import { holds } from '#/navigation';

/** A hold takes no longer. What has to change then changes, whatever still rests on the screen. */
const LONGEST_MS = 2000;

const isSame = <Facts extends object>(one: Facts, other: Facts) =>
  Object.keys(one).every((name) => Object.is(one[name as keyof Facts], other[name as keyof Facts]));

/** What decides the screen's contents, as it was when a finger came down on something that takes a hold. */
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
