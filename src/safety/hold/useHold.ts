import { type RefObject, useEffect, useState } from 'react';
import { Animated, type GestureResponderEvent, type View } from 'react-native';
import { areaOf, createSteadyHold, SAFETY_HOLD_MS } from '#/navigation';
import { nativeDriver } from '#/platform/animation';
import { vibrate } from '#/platform/feedback';
import { say } from '#/platform/screenReader';
import { touchedAt, watchTouches } from '#/platform/touch';
import { touchClock } from '#/platform/touchTime';

const RETURN_MS = 160;

interface Options {
  isDisabled?: boolean;
  /** A finger that leaves this view lets go. */
  within?: RefObject<View | null>;
  /** Said when a screen reader's second click has stopped it. Without them, none does. */
  stoppedWords?: string;
}

/** Runs `onHold` once fingers have rested for two seconds. What it says at the end counts. */
export function useHold(
  onHold: () => unknown,
  progress: Animated.Value,
  { isDisabled = false, within, stoppedWords }: Options = {},
) {
  const [heldBy, setHeldBy] = useState<'finger' | 'click' | null>(null);
  const [hold] = useState(() => {
    const move = (toValue: number, duration: number) =>
      Animated.timing(progress, { toValue, duration, useNativeDriver: nativeDriver }).start();
    return createSteadyHold({
      start(downAt, isClick) {
        setHeldBy(isClick ? 'click' : 'finger');
        move(1, Math.max(0, downAt + SAFETY_HOLD_MS - touchClock()));
      },
      tick: () => vibrate(20),
      giveUp() {
        setHeldBy(null);
        move(0, RETURN_MS);
      },
      complete() {
        vibrate(40);
        setHeldBy(null);
        progress.setValue(0);
      },
    });
  });
  useEffect(() => {
    const onStopped = () => stoppedWords && say(stoppedWords);
    hold.configure({ onHold, isDisabled, isFirm: !stoppedWords, onStopped, measure: areaOf(within) });
  }, [onHold, hold, isDisabled, stoppedWords, within]);
  useEffect(() => hold.end, [hold]);

  return {
    heldBy,
    touches: watchTouches(hold),
    onPress: (event: GestureResponderEvent) => hold.click(touchedAt(event)),
  };
}
