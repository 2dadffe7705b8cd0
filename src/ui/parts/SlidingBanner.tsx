import { useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { ErrorBanner } from '#/ui/kit/ErrorBanner';
import { useReducedMotion } from '#/ui/reducedMotion';

const DURATION_MS = 180;

interface Props {
  message?: string | null;
  /** The space that its column keeps between things: a banner that is not there takes none of it. */
  gap?: number;
  /** Free space above and below it. */
  inset?: number;
}

/** What went wrong with a form. It slides in, so that the fields below do not jump away from the eye and the finger. */
export function SlidingBanner({ message, gap = 0, inset = 0 }: Props) {
  const isStill = useReducedMotion();
  const [shown] = useState(() => new Animated.Value(0));
  const [height, setHeight] = useState(0);
  /** Stays while it slides out. */
  const [words, setWords] = useState(message);
  if (message && message !== words) setWords(message);

  const isOpen = !!message && height > 0;
  useEffect(() => {
    const animation = Animated.timing(shown, {
      toValue: isOpen ? 1 : 0,
      duration: isStill ? 0 : DURATION_MS,
      // A height is part of the layout.
      useNativeDriver: false,
    });
    animation.start(({ finished }) => {
      if (finished && !isOpen && !message) setWords(null);
    });
    return () => animation.stop();
  }, [shown, isOpen, message, isStill]);

  const grow = (from: number, to: number) => shown.interpolate({ inputRange: [0, 1], outputRange: [from, to] });
  return (
    <Animated.View style={[styles.room, { height: grow(0, height), marginBottom: grow(-gap, 0), opacity: shown }]}>
      {!!words && (
        <View
          style={[styles.banner, { paddingVertical: inset }]}
          onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
        >
          <ErrorBanner message={words} />
        </View>
      )}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  room: { overflow: 'hidden' },
  banner: { position: 'absolute', left: 0, right: 0, bottom: 0 },
});
