import Ionicons from '@expo/vector-icons/Ionicons';
import { useState } from 'react';
import { Animated, Image, StyleSheet, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { kestravaLockup, kestravaLockupTint } from '#/ui/brand';
import type { IconName } from '#/ui/frame';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { HoldArea } from '../hold/HoldArea';
import { HoldFace } from '../hold/HoldButton';
import { HandRing } from '../hold/Ring';
import { DrawnPhone, useDrawnHeight } from './DrawnPhone';

interface Props {
  onHold: () => void;
}

/** The page that raises an alarm, where a hold anywhere counts. */
export function HoldTheRing({ onHold }: Props) {
  const t = useT();
  const { theme } = useTheme();
  const [progress] = useState(() => new Animated.Value(0));
  const size = Math.min(156, useDrawnHeight() - 130);
  return (
    <DrawnPhone>
      <HoldArea label={t('press.hold')} onHold={onHold} progress={progress} style={styles.page}>
        {(isHolding) => (
          <>
            <View style={styles.ring}>
              <HandRing progress={progress} size={size} color={theme.safe} />
            </View>
            <HoldFace label={t(isHolding ? 'panic.keep_holding' : 'press.hold')} tone="safe" progress={progress} />
          </>
        )}
      </HoldArea>
    </DrawnPhone>
  );
}

const TABS: readonly IconName[] = [
  'grid-outline',
  'megaphone-outline',
  'chatbubble-ellipses-outline',
  'book-outline',
  'person-outline',
];

/** The launcher with the tab bar at its foot, which fills red under a hold as the real one does. */
export function HoldTheBar({ onHold }: Props) {
  const t = useT();
  const themed = useStyles();
  const { theme } = useTheme();
  const [progress] = useState(() => new Animated.Value(0));
  const [width, setWidth] = useState(0);
  const hasTiles = useDrawnHeight() > 260;
  /** The red slides in while its own signs slide the opposite way, so that they seem to stand still. */
  const shift = (from: number) => ({
    transform: [{ translateX: progress.interpolate({ inputRange: [0, 1], outputRange: [from, 0] }) }],
  });
  return (
    <DrawnPhone>
      <View style={styles.launcher} aria-hidden>
        <Image
          source={kestravaLockup()}
          tintColor={kestravaLockupTint(theme)}
          style={styles.lockup}
          resizeMode="contain"
        />
        {hasTiles && (
          <View style={styles.tiles}>
            {TABS.slice(0, 3).map((icon) => (
              <View key={icon} style={themed.tile} />
            ))}
          </View>
        )}
      </View>
      <HoldArea label={t('drill.hold_bar')} action={t('armed.raise_now')} onHold={onHold} progress={progress}>
        {(isHolding) => (
          <>
            <Text style={themed.hint}>{t(isHolding ? 'panic.keep_holding' : 'drill.hold_bar')}</Text>
            <View style={themed.bar} onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
              <Tabs color={theme.textSecondary} />
              {width > 0 && (
                <Animated.View style={[themed.fill, shift(-width)]}>
                  <Animated.View style={[StyleSheet.absoluteFill, shift(width)]}>
                    <Tabs color={theme.dangerInk} />
                  </Animated.View>
                </Animated.View>
              )}
            </View>
          </>
        )}
      </HoldArea>
    </DrawnPhone>
  );
}

const Tabs = ({ color }: { color: string }) => (
  <View style={styles.tabs}>
    {TABS.map((icon) => (
      <Ionicons key={icon} aria-hidden name={icon} size={20} color={color} />
    ))}
  </View>
);

const styles = StyleSheet.create({
  page: { flex: 1 },
  ring: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingBottom: spacing.sm },
  launcher: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.md },
  lockup: { width: 64, height: 64 },
  tiles: { flexDirection: 'row', gap: spacing.md },
  tabs: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-around', paddingHorizontal: 6 },
});

const useStyles = themedStyles((theme) => ({
  tile: { width: 36, height: 36, borderRadius: 10, backgroundColor: theme.ringTrack },
  hint: { ...typography.bodyBold, paddingBottom: spacing.sm, textAlign: 'center', color: theme.textPrimary },
  bar: {
    height: 52,
    borderRadius: 26,
    borderWidth: 1,
    borderColor: theme.border,
    backgroundColor: theme.card,
    overflow: 'hidden',
  },
  fill: { ...StyleSheet.absoluteFill, backgroundColor: theme.danger, overflow: 'hidden' },
}));
