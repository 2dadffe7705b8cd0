import { useEffect, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { nativeDriver } from '#/platform/animation';
import { useReducedMotion } from '../reducedMotion';
import { untilNextFigure } from './rules';

/**
 * Counts down by the back end's clock, whatever the phone's own says. `share` is how much is left of the time there was
 * when the record was read, and moves without any work of the script.
 */
export function useTimeLeft(dueAt: string, serverNow: string) {
  const due = Date.parse(dueAt);
  const total = Math.max(1, due - Date.parse(serverNow));
  const [skew] = useState(() => Date.parse(serverNow) - Date.now());
  const [left, setLeft] = useState(() => Math.max(0, due - Date.parse(serverNow)));
  const [share] = useState(() => new Animated.Value(1));
  const isStill = useReducedMotion();

  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const shareOf = (ms: number) => Math.min(1, Math.max(0, ms / total));
    const tick = () => {
      const now = Math.max(0, due - (Date.now() + skew));
      setLeft(now);
      share.setValue(shareOf(now));
      if (now === 0) return;
      const pause = untilNextFigure(now);
      timer = setTimeout(tick, pause);
      if (isStill) return;
      Animated.timing(share, {
        toValue: shareOf(now - pause),
        duration: pause,
        easing: Easing.linear,
        useNativeDriver: nativeDriver,
      }).start();
    };
    tick();
    return () => {
      clearTimeout(timer);
      share.stopAnimation();
    };
  }, [due, total, skew, share, isStill]);

  return { left, share };
}
