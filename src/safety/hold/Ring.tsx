import Ionicons from '@expo/vector-icons/Ionicons';
import type { ReactNode } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { accentTint } from '#/ui/frame';

const SIZE = 208;

interface RingProps {
  size?: number;
  color: string;
  children: ReactNode;
}

/** The ring of the pages that raise an alarm. */
export const Ring = ({ size = SIZE, color, children }: RingProps) => (
  <View
    style={[
      styles.ring,
      { width: size, height: size, borderRadius: size / 2, borderWidth: (8 / SIZE) * size, borderColor: color },
    ]}
  >
    {children}
  </View>
);

interface HandRingProps extends Omit<RingProps, 'children'> {
  /** Follows the hold from 0 to 1. */
  progress: Animated.Value;
  /** Fills the ring as the hold goes on. */
  ground?: string;
}

/** A hand in the ring. Its ground grows with the hold, in sight of a user whose thumb covers the button. */
export const HandRing = ({ progress, size = SIZE, color, ground = accentTint(color, '55') }: HandRingProps) => (
  <Ring size={size} color={color}>
    <Animated.View style={[styles.ground, { backgroundColor: ground, transform: [{ scale: progress }] }]} />
    <Ionicons aria-hidden name="hand-left" size={0.46 * size} color={color} />
  </Ring>
);

const styles = StyleSheet.create({
  ring: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  ground: { ...StyleSheet.absoluteFill, borderRadius: 999 },
});
