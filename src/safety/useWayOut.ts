import { useIsFocused } from '@react-navigation/native';
import { useEffect } from 'react';

/** Leaves a page that has nothing left to show: at once, or as soon as the user comes back to it. */
export function useWayOut(isOver: boolean, leave: () => void) {
  const isFocused = useIsFocused();
  useEffect(() => {
    if (isOver && isFocused) leave();
  }, [isOver, isFocused]);
}
