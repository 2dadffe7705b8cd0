import { createContext, useContext, useEffect, useState } from 'react';
import { Animated, type ViewProps } from 'react-native';
import { nativeDriver } from '#/platform/animation';
import { useReducedMotion } from '../reducedMotion';

const DURATION_MS = 180;

/** From 0, not there, to 1, all there. */
const Shown = createContext(new Animated.Value(1));

interface Props extends ViewProps {
  isLeaving: boolean;
  /** It has left and can be taken away. */
  onGone: () => void;
}

/** Fades in at first, and out before it goes; at once where the phone asks for less motion. */
export function FadingLayer({ isLeaving, onGone, style, children, ...rest }: Props) {
  const isReduced = useReducedMotion();
  const [shown] = useState(() => new Animated.Value(0));

  useEffect(() => {
    const toValue = isLeaving ? 0 : 1;
    const duration = isReduced ? 0 : DURATION_MS;
    const animation = Animated.timing(shown, { toValue, duration, useNativeDriver: nativeDriver });
    animation.start(({ finished }) => {
      if (finished && isLeaving) onGone();
    });
    return () => animation.stop();
  }, [shown, isLeaving]);

  return (
    <Animated.View {...rest} style={[style, { opacity: shown }]}>
      <Shown value={shown}>{children}</Shown>
    </Animated.View>
  );
}

/** What rises into its place while its layer fades in. */
export function RisingView({ distance, style, ...rest }: ViewProps & { distance: number }) {
  const shown = useContext(Shown);
  const translateY = shown.interpolate({ inputRange: [0, 1], outputRange: [distance, 0] });
  return <Animated.View {...rest} style={[style, { transform: [{ translateY }] }]} />;
}
