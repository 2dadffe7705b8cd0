import { createContext, useContext, useEffect, useState } from 'react';
import { Animated, type ViewProps } from 'react-native';
import { nativeDriver } from '#/platform/animation';
import { useTakesFocus } from '#/ui/reader';
import { useReducedMotion } from '../reducedMotion';

const DURATION_MS = 180;

/** The layer's opacity, from 0 to 1. */
const Shown = createContext(new Animated.Value(1));

interface Props extends ViewProps {
  isLeaving?: boolean;
  /** The layer has faded out and can be removed. */
  onGone?: () => void;
}

/** Fades in when it appears and out before it is removed; without a fade where the phone asks for less motion. */
export function FadingLayer({ isLeaving = false, onGone, style, children, ...rest }: Props) {
  const isReduced = useReducedMotion();
  const [shown] = useState(() => new Animated.Value(0));

  useEffect(() => {
    const toValue = isLeaving ? 0 : 1;
    const duration = isReduced ? 0 : DURATION_MS;
    const animation = Animated.timing(shown, { toValue, duration, useNativeDriver: nativeDriver });
    animation.start(({ finished }) => {
      if (finished && isLeaving) onGone?.();
    });
    return () => animation.stop();
  }, [shown, isLeaving]);

  return (
    <Animated.View {...rest} style={[style, { opacity: shown }]}>
      <Shown value={shown}>{children}</Shown>
    </Animated.View>
  );
}

interface RisingProps extends ViewProps {
  distance: number;
  /** Read out by a screen reader when the layer opens. */
  'aria-label': string | undefined;
}

/** Content that slides up into its place while its layer fades in. */
export function RisingView({ distance, style, ...rest }: RisingProps) {
  const dialog = useTakesFocus();
  const shown = useContext(Shown);
  const translateY = shown.interpolate({ inputRange: [0, 1], outputRange: [distance, 0] });
  return <Animated.View ref={dialog} {...rest} style={[style, { transform: [{ translateY }] }]} />;
}
