import { type ReactNode, useEffect, useState } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { nativeDriver } from '#/platform/animation';
import { useReducedMotion } from '#/ui/reducedMotion';

const RISE = 12;
const DURATION_MS = 200;
/** The second tap of a double one comes within this time. */
const UNTOUCHED_MS = 400;

/**
 * Fades a page in, unless the phone asks for less motion. At first it takes no touch: a button that was tapped twice
 * would press the next page's, which stands in the same place.
 */
export function Entrance({ children }: { children: ReactNode }) {
  const isReduced = useReducedMotion();
  const [shown] = useState(() => new Animated.Value(isReduced ? 1 : 0));

  const [isOpen, setOpen] = useState(false);
  useEffect(() => {
    const timer = setTimeout(setOpen, UNTOUCHED_MS, true);
    return () => clearTimeout(timer);
  }, []);

  useEffect(() => {
    const duration = isReduced ? 0 : DURATION_MS;
    const animation = Animated.timing(shown, { toValue: 1, duration, useNativeDriver: nativeDriver });
    animation.start();
    return () => animation.stop();
  }, [shown, isReduced]);

  const translateY = shown.interpolate({ inputRange: [0, 1], outputRange: [RISE, 0] });
  return (
    <Animated.View
      style={[styles.page, { opacity: shown, transform: [{ translateY }], pointerEvents: isOpen ? 'auto' : 'none' }]}
    >
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({ page: { flexGrow: 1 } });
