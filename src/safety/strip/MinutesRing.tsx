import { useEffect, useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { nativeDriver } from '#/platform/animation';
import { themedStyles, typography, useTheme } from '#/ui/theme';

const SIZE = 36;
const RADIUS = 15;
const LENGTH = 2 * Math.PI * RADIUS;
const PULSE_MS = 1100;

interface Props {
  minutes: number;
  /** How much of the check-in has passed, from 0 to 1. */
  elapsed: number;
  pulses: boolean;
}

export function MinutesRing({ minutes, elapsed, pulses }: Props) {
  const { theme } = useTheme();
  const styles = useStyles();
  const circle = { cx: SIZE / 2, cy: SIZE / 2, r: RADIUS, strokeWidth: 3, fill: 'none' };
  return (
    <View style={styles.plate}>
      {pulses && <Halo />}
      <View style={StyleSheet.absoluteFill}>
        <Svg width={SIZE} height={SIZE}>
          <Circle {...circle} stroke={theme.border} />
          <Circle
            {...circle}
            stroke={theme.safe}
            strokeLinecap="round"
            strokeDasharray={LENGTH}
            strokeDashoffset={LENGTH * elapsed}
            // A round end would leave a dot of nothing.
            strokeOpacity={elapsed < 1 ? 1 : 0}
            transform={`rotate(-90 ${SIZE / 2} ${SIZE / 2})`}
          />
        </Svg>
      </View>
      <Text allowFontScaling={false} style={styles.minutes}>
        {minutes}
      </Text>
    </View>
  );
}

function Halo() {
  const styles = useStyles();
  const [pulse] = useState(() => new Animated.Value(0));
  useEffect(() => {
    const to = (toValue: number) =>
      Animated.timing(pulse, { toValue, duration: PULSE_MS, useNativeDriver: nativeDriver });
    const beat = Animated.loop(Animated.sequence([to(1), to(0)]));
    beat.start();
    return () => beat.stop();
  }, [pulse]);
  const style = {
    opacity: pulse.interpolate({ inputRange: [0, 1], outputRange: [0, 0.28] }),
    transform: [{ scale: pulse.interpolate({ inputRange: [0, 1], outputRange: [0.9, 1.12] }) }],
  };
  return <Animated.View style={[styles.halo, style]} />;
}

const useStyles = themedStyles((theme) => ({
  plate: { width: SIZE, height: SIZE, alignItems: 'center', justifyContent: 'center' },
  halo: { ...StyleSheet.absoluteFill, borderRadius: SIZE / 2, backgroundColor: theme.accent },
  minutes: { ...typography.caption, fontWeight: '700', fontVariant: ['tabular-nums'], color: theme.textPrimary },
}));
