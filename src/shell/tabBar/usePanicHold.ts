import { useEffect, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { nativeDriver } from '#/platform/animation';
import { vibrate } from '#/platform/feedback';
import { createPanicHold } from './panicHold';

const DRAIN_MS = 160;
const TICK_VIBRATION_MS = 20;

/**
 * The hold and its fill, whose `progress` goes from 0 to 1. It moves even where the phone asks for less motion: it
 * shows how close the alarm is.
 */
export function usePanicHold() {
  const [progress] = useState(() => new Animated.Value(0));
  const [hold] = useState(() => {
    const move = (toValue: number, duration: number) =>
      Animated.timing(progress, { toValue, duration, easing: Easing.linear, useNativeDriver: nativeDriver }).start();
    return createPanicHold({
      fill: (duration) => move(1, duration),
      drain: () => move(0, DRAIN_MS),
      empty: () => progress.setValue(0),
      tick: () => vibrate(TICK_VIBRATION_MS),
    });
  });
  useEffect(() => hold.end, [hold]);
  return { hold, progress };
}
