import { useIsFocused } from '@react-navigation/native';
import { useEffect, useSyncExternalStore } from 'react';
import { deafSecond, holds } from '#/navigation';

/**
 * Leaves a page that has nothing left to show: as soon as it is in front, and nothing on it is being held. `isExpected`: the
 * next page is what the user has just asked for.
 */
export function useWayOut(isOver: boolean, leave: () => void, isExpected = false) {
  const isFocused = useIsFocused();
  const isHeld = useSyncExternalStore(holds.subscribe, holds.isUnderWay);
  useEffect(() => {
    if (!isOver || !isFocused || isHeld) return;
    leave();
    if (!isExpected) deafSecond.begin();
  }, [isOver, isFocused, isHeld]);
}
