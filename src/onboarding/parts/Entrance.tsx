/*
 * Animates its children into view with one value that drives both opacity and position.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { nativeDriver } from '#/platform/animation';
import { useReducedMotion } from '#/ui/reducedMotion';

const RISE = 12;
const DURATION_MS = 200;

/** Fades a page in, unless the phone asks for less motion. */
export function Entrance({ children }: { children: ReactNode }) {
  const isReduced = useReducedMotion();
  // The initialiser runs once, so the same animated value survives re-renders.
  const [shown] = useState(() => new Animated.Value(isReduced ? 1 : 0));

  useEffect(() => {
    // If reduced motion is switched on midway, the effect runs again and jumps to the end.
    const duration = isReduced ? 0 : DURATION_MS;
    const animation = Animated.timing(shown, { toValue: 1, duration, useNativeDriver: nativeDriver });
    animation.start();
    return () => animation.stop();
  }, [shown, isReduced]);

  // Halfway, at 0.5, the page sits 6 below its final place.
  const translateY = shown.interpolate({ inputRange: [0, 1], outputRange: [RISE, 0] });
  return (
    <Animated.View style={[styles.page, { opacity: shown, transform: [{ translateY }] }]}>{children}</Animated.View>
  );
}

const styles = StyleSheet.create({ page: { flexGrow: 1 } });
