import { type ReactNode, useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { useReducedMotion } from '#/ui/reducedMotion';

const DURATION_MS = 180;

interface Props {
  /** Nothing, while there is nothing to show. */
  children?: ReactNode;
  /** The space that its column keeps between things: what is not there takes none of it. */
  gap?: number;
}

/** What comes and goes above other things. It slides, so that these do not jump away from the eye and the finger. */
export function Sliding({ children, gap = 0 }: Props) {
  const isStill = useReducedMotion();
  const [shown] = useState(() => new Animated.Value(0));
  const [height, setHeight] = useState(0);
  /** Stays while it slides out. */
  const [content, setContent] = useState(children);
  if (children && children !== content) setContent(children);

  const isThere = !!children;
  const isOpen = isThere && height > 0;
  useEffect(() => {
    const animation = Animated.timing(shown, {
      toValue: isOpen ? 1 : 0,
      duration: isStill ? 0 : DURATION_MS,
      // A height is part of the layout.
      useNativeDriver: false,
    });
    animation.start(({ finished }) => {
      if (finished && !isOpen && !isThere) setContent(null);
    });
    return () => animation.stop();
  }, [shown, isOpen, isThere, isStill]);

  const grow = (from: number, to: number) => shown.interpolate({ inputRange: [0, 1], outputRange: [from, to] });
  return (
    <Animated.View style={[styles.room, { height: grow(0, height), marginBottom: grow(-gap, 0), opacity: shown }]}>
      {!!content && (
        <View
          style={[styles.content, !isThere && styles.leaving]}
          onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
        >
          {content}
        </View>
      )}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  room: { overflow: 'hidden' },
  content: { position: 'absolute', left: 0, right: 0, bottom: 0 },
  leaving: { pointerEvents: 'none' },
});
