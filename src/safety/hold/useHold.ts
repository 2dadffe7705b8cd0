import { useEffect, useRef, useState } from 'react';
import { Animated } from 'react-native';
import { type Hold, holds } from '#/navigation';
import { nativeDriver } from '#/platform/animation';
import { vibrate } from '#/platform/feedback';

export const HOLD_DURATION_MS = 2000;
const RETURN_MS = 160;

/** How long after a touch its own click may still arrive. */
const CLICK_DELAY_MS = 500;

/**
 * Runs `onHold` once a press has lasted two seconds. A screen reader or a switch cannot hold: its click starts the two
 * seconds, and another click stops them.
 */
export function useHold(onHold: () => unknown, progress: Animated.Value) {
  const [isHolding, setHolding] = useState(false);
  const timers = useRef<ReturnType<typeof setTimeout>[]>([]);
  const hold = useRef<Hold>(undefined);
  const touch = useRef({ isDown: false, endedAt: 0 });
  // What holds at the end counts, not what held when the finger came down.
  const latest = useRef(onHold);
  useEffect(() => {
    latest.current = onHold;
  }, [onHold]);

  const stop = () => {
    for (const timer of timers.current) clearTimeout(timer);
    timers.current = [];
    hold.current?.cancel();
  };
  useEffect(
    () => () => {
      timers.current.forEach(clearTimeout);
      hold.current?.cancel();
    },
    [],
  );

  const complete = () => {
    vibrate(40);
    setHolding(false);
    progress.setValue(0);
    hold.current?.complete(latest.current());
    stop();
  };
  const begin = () => {
    stop();
    hold.current = holds.begin();
    setHolding(true);
    Animated.timing(progress, { toValue: 1, duration: HOLD_DURATION_MS, useNativeDriver: nativeDriver }).start();
    timers.current = [setTimeout(() => vibrate(20), HOLD_DURATION_MS / 2), setTimeout(complete, HOLD_DURATION_MS)];
  };
  const end = () => {
    stop();
    setHolding(false);
    Animated.timing(progress, { toValue: 0, duration: RETURN_MS, useNativeDriver: nativeDriver }).start();
  };

  return {
    isHolding,
    onPressIn() {
      touch.current.isDown = true;
      begin();
    },
    onPressOut() {
      touch.current = { isDown: false, endedAt: Date.now() };
      end();
    },
    onPress() {
      const { isDown, endedAt } = touch.current;
      if (isDown || Date.now() - endedAt < CLICK_DELAY_MS) return;
      if (isHolding) end();
      else begin();
    },
  };
}
