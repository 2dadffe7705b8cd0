import { useIsFocused } from '@react-navigation/native';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { deafSecond, holds } from '#/navigation';

/** How long a page says that something is ended or cleared before it goes: a second hold must not meet the next page. */
const DONE_MS = 2500;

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

/** Leaves a page on which the user has ended or cleared something, once it has said so for a moment. */
export function useWayOutOnceDone(isDone: boolean, leave: () => void) {
  const [isRead, setRead] = useState(false);
  useEffect(() => {
    if (!isDone) return;
    const timer = setTimeout(() => setRead(true), DONE_MS);
    return () => {
      clearTimeout(timer);
      setRead(false);
    };
  }, [isDone]);
  useWayOut(isDone && isRead, leave);
}
