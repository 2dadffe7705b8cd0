import { type ReactNode, useEffect, useState } from 'react';
import { AccessibilityInfo, Animated, StyleSheet } from 'react-native';
import { nativeDriver } from '#/platform/animation';

const RISE = 12;
const DURATION_MS = 200;

/** Lets a page come in softly, where the phone does not ask for stillness. */
export function Entrance({ children }: { children: ReactNode }) {
  const [shown] = useState(() => new Animated.Value(0));

  useEffect(() => {
    const animation = Animated.timing(shown, { toValue: 1, duration: DURATION_MS, useNativeDriver: nativeDriver });
    animation.start();
    AccessibilityInfo.isReduceMotionEnabled().then(
      (isReduced) => isReduced && shown.setValue(1),
      () => {},
    );
    return () => animation.stop();
  }, [shown]);

  const translateY = shown.interpolate({ inputRange: [0, 1], outputRange: [RISE, 0] });
  return (
    <Animated.View style={[styles.page, { opacity: shown, transform: [{ translateY }] }]}>{children}</Animated.View>
  );
}

const styles = StyleSheet.create({ page: { flexGrow: 1 } });
