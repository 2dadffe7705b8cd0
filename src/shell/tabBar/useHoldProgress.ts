import { useState } from 'react';
import { Animated, Easing } from 'react-native';
import { nativeDriver } from '#/platform/animation';
import type { FillEffects } from './panicHold';

const DRAIN_MS = 160;

/**
 * How much of a hold is done, from 0 to 1, and what moves it. It moves even where the phone asks for less motion: it shows
 * how close the alarm is.
 */
export function useHoldProgress() {
  const [progress] = useState(() => new Animated.Value(0));
  const [fill] = useState<FillEffects>(() => {
    const move = (toValue: number, duration: number) =>
      Animated.timing(progress, { toValue, duration, easing: Easing.linear, useNativeDriver: nativeDriver }).start();
    return {
      fill: (duration) => move(1, duration),
      drain: () => move(0, DRAIN_MS),
      empty: () => progress.setValue(0),
    };
  });
  return { progress, fill };
}
