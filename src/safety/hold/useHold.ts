import { type RefObject, useEffect, useState } from 'react';
import { Animated, type GestureResponderEvent, type View } from 'react-native';
import { areaOf, createSteadyHold, HOLD_MS } from '#/navigation';
import { nativeDriver } from '#/platform/animation';
import { vibrate } from '#/platform/feedback';
import { touchedAt, watchTouches } from '#/platform/touch';
import { touchClock } from '#/platform/touchTime';

const RETURN_MS = 160;

interface Options {
  isDisabled?: boolean;
  /** A finger that leaves this view lets go. */
  within?: RefObject<View | null>;
}

/** Runs `onHold` once fingers have rested for two seconds. What it says at the end counts. */
export function useHold(onHold: () => unknown, progress: Animated.Value, { isDisabled = false, within }: Options = {}) {
  const [isHolding, setHolding] = useState(false);
  const [hold] = useState(() => {
    const move = (toValue: number, duration: number) =>
      Animated.timing(progress, { toValue, duration, useNativeDriver: nativeDriver }).start();
    return createSteadyHold({
      start(downAt) {
        setHolding(true);
        move(1, Math.max(0, downAt + HOLD_MS - touchClock()));
      },
      tick: () => vibrate(20),
      giveUp() {
        setHolding(false);
        move(0, RETURN_MS);
      },
      complete() {
        vibrate(40);
        setHolding(false);
        progress.setValue(0);
      },
    });
  });
  useEffect(() => {
    hold.configure({ onHold, isDisabled, measure: areaOf(within) });
  }, [onHold, hold, isDisabled, within]);
  useEffect(() => hold.end, [hold]);

  return {
    isHolding,
    touches: watchTouches(hold),
    onPress: (event: GestureResponderEvent) => hold.click(touchedAt(event)),
    /** True for the press that a completed hold ends with. */
    takePress: (event: GestureResponderEvent) => hold.takePress(touchedAt(event)),
  };
}
