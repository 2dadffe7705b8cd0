import Ionicons from '@expo/vector-icons/Ionicons';
import { useEffect, useEffectEvent, useSyncExternalStore } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { type Destination, order } from '#/navigation';
import { say } from '#/platform/screenReader';
import { initialOf } from '#/ui/avatars';
import { accentTint } from '#/ui/frame';
import { useSaid } from '#/ui/reader';
import { useReducedMotion } from '#/ui/reducedMotion';
import { NightColors, radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { useRaiseAction } from '../readerAction';
import { MinutesRing } from './MinutesRing';
import { alarmOf, lineOf, progressOf, targetOf } from './rules';
import type { SafetyCardState } from './safetyLine';
import { useSafety } from './useSafety';

const isAlarm = ({ kind }: SafetyCardState) => kind === 'alarm' || kind === 'ownAlarm';

interface Props {
  open: (page: Destination) => void;
}

/** The launcher's one line on the user's safety. An alarm keeps its night colours by day, and is the strongest there. */
export function SafetyCard({ open }: Props) {
  const safety = useSafety();
  return (
    <NightColors isOn={isAlarm(safety.shown)}>
      <Strip {...safety} open={open} />
    </NightColors>
  );
}

function Strip({ open, shown, isSeen, refresh }: Props & ReturnType<typeof useSafety>) {
  const t = useT();
  const styles = useStyles();
  const { theme } = useTheme();
  const raiseAction = useRaiseAction();
  const target = targetOf(shown);
  const line = lineOf(shown, t);
  const isInDanger = isAlarm(shown);
  const isColleague = shown.kind === 'alarm';
  useSaid(alarmOf(shown, t), isColleague ? shown.alarm.id : undefined);
  const sayEnd = useEffectEvent(() => {
    // Elsewhere the page of the alarm has said it.
    if (isSeen && !isInDanger) say(t('alarmAlert.gone'));
  });
  useEffect(() => {
    if (isColleague) return () => sayEnd();
  }, [isColleague]);

  return (
    <View style={styles.ground}>
      <Pressable
        role="button"
        {...raiseAction}
        onPress={() => (target ? open(target) : refresh())}
        style={({ pressed }) => [
          styles.strip,
          isInDanger && styles.alarm,
          shown.kind === 'running' && styles.running,
          pressed && styles.pressed,
        ]}
      >
        <View aria-hidden>
          <Plate shown={shown} isSeen={isSeen} />
        </View>
        {/* The second line has its room already: in Thai the word that matters would be cut. */}
        <Text style={[styles.line, isInDanger && styles.onAlarm]} numberOfLines={2} maxFontSizeMultiplier={1.3}>
          {line}
        </Text>
        <Ionicons aria-hidden name="chevron-forward" size={18} color={isInDanger ? theme.white : theme.textSecondary} />
      </Pressable>
    </View>
  );
}

function Plate({ shown, isSeen }: { shown: SafetyCardState; isSeen: boolean }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const isStill = useReducedMotion();
  const isCovered = useSyncExternalStore(order.subscribe, () => order.get().layer !== 'stack');
  switch (shown.kind) {
    case 'ownAlarm':
      return (
        <View style={[styles.plate, styles.alarmPlate]}>
          <Ionicons aria-hidden name="warning" size={18} color={theme.dangerInk} />
        </View>
      );
    case 'alarm':
      return (
        <View style={[styles.plate, styles.alarmPlate]}>
          <Text allowFontScaling={false} style={styles.initial}>
            {initialOf(shown.alarm.ownerName?.trim() || 'H')}
          </Text>
        </View>
      );
    case 'running': {
      const { minutesLeft, elapsed } = progressOf(shown.session);
      return <MinutesRing minutes={minutesLeft} elapsed={elapsed} pulses={isSeen && !isCovered && !isStill} />;
    }
    default:
      return (
        <View style={styles.plate}>
          <Ionicons
            aria-hidden
            name={shown.kind === 'error' ? 'warning-outline' : 'time-outline'}
            size={20}
            color={theme.textSecondary}
          />
        </View>
      );
  }
}

const useStyles = themedStyles((theme) => ({
  // The tints of the strip are made for a dark ground.
  ground: { borderRadius: radius.md, backgroundColor: theme.background },
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 56,
    paddingVertical: spacing.sm,
    paddingHorizontal: 12,
    backgroundColor: theme.surface,
    borderRadius: radius.md,
    borderWidth: 1,
    borderColor: theme.border,
  },
  alarm: { backgroundColor: accentTint(theme.danger, '1f'), borderColor: theme.danger },
  running: { backgroundColor: accentTint(theme.accent, '1a'), borderColor: accentTint(theme.accent, '66') },
  pressed: { opacity: 0.8 },
  plate: { width: 36, height: 36, borderRadius: 18, alignItems: 'center', justifyContent: 'center' },
  alarmPlate: { backgroundColor: theme.danger },
  initial: { ...typography.button, fontWeight: '700', color: theme.dangerInk },
  onAlarm: { color: theme.white },
  line: { flex: 1, minWidth: 0, ...typography.bodyBold, lineHeight: 22, color: theme.textPrimary },
}));
