import { useEffect, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { nativeDriver } from '#/platform/animation';
import { startCounting } from '#/platform/elapsed';
import { useReducedMotion } from '#/ui/reducedMotion';
import { untilNextFigure } from './rules';

/**
 * Counts down by the back end's clock, whatever the phone's own says. `share` is how much is left of the time there was
 * when the record was read, and moves without any work of the script.
 */
export function useTimeLeft(dueAt: string, serverNow: string) {
  const due = Date.parse(dueAt);
  const total = Math.max(1, due - Date.parse(serverNow));
  const [now] = useState(() => {
    const elapsed = startCounting();
    return () => Date.parse(serverNow) + elapsed();
  });
  const [left, setLeft] = useState(() => Math.max(0, due - Date.parse(serverNow)));
  const [share] = useState(() => new Animated.Value(1));
  const isStill = useReducedMotion();

  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const shareOf = (ms: number) => Math.min(1, Math.max(0, ms / total));
    const tick = () => {
      const rest = Math.max(0, due - now());
      setLeft(rest);
      share.setValue(shareOf(rest));
      if (rest === 0) return;
      const pause = untilNextFigure(rest);
      timer = setTimeout(tick, pause);
      if (isStill) return;
      Animated.timing(share, {
        toValue: shareOf(rest - pause),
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
  }, [due, total, now, share, isStill]);

  return { left, share };
}
