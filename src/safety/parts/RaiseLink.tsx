import Ionicons from '@expo/vector-icons/Ionicons';
import { useState } from 'react';
import { Animated, Pressable, StyleSheet, type ViewStyle } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import type { SentId } from '#/api/records';
import { useT } from '#/i18n';
import { deafSecond, openOutcome, useStack } from '#/navigation';
import { BalancedText } from '#/platform/balancedText';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { raise } from '../alarm/raise';
import { useHold } from '../hold/useHold';

interface Props {
  checkinId?: SentId;
  /** Stands on the red ground of an alarm. */
  onRed?: boolean;
}

/**
 * Leads to the page that raises the alarm. It stands in the tab bar's place: held for two seconds, as the bar would be,
 * it raises the alarm at once.
 */
export function RaiseLink({ checkinId, onRed = false }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { token } = useAuth();
  const { navigate } = useStack();
  const [progress] = useState(() => new Animated.Value(0));
  const [isRaising, setRaising] = useState(false);
  const hold = useHold(
    async () => {
      setRaising(true);
      const outcome = raise(token, checkinId);
      // Without a session the page itself asks for the 999 card, which then has the address.
      if (token) await openOutcome(outcome);
      setRaising(false);
    },
    progress,
    { isDisabled: isRaising },
  );

  return (
    <Pressable
      role="button"
      disabled={isRaising}
      cancelable={false}
      {...hold.touches}
      onPress={(event) => {
        // Where the page has just come by itself, the tap was meant for a tab.
        if (!hold.takePress(event) && !deafSecond.get())
          navigate('AlarmPress', checkinId ? { sessionId: checkinId } : undefined);
      }}
      style={[styles.link, onRed && styles.onRed, { touchAction: 'none', userSelect: 'none' } as ViewStyle]}
    >
      <Animated.View style={[styles.fill, onRed && styles.fillOnRed, { transform: [{ scaleX: progress }] }]} />
      <Ionicons aria-hidden name="warning" size={20} color={onRed ? theme.dangerInk : theme.dangerText} />
      <BalancedText style={[styles.label, onRed && styles.labelOnRed]}>
        {t(isRaising ? 'countdown.hint' : 'armed.raise_now')}
      </BalancedText>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  link: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
    minHeight: 52,
    paddingHorizontal: spacing.md,
    borderRadius: radius.pill,
    borderWidth: 1.5,
    borderColor: theme.danger,
    overflow: 'hidden',
  },
  onRed: { borderColor: 'rgba(255,255,255,0.55)' },
  fill: {
    ...StyleSheet.absoluteFill,
    backgroundColor: theme.danger,
    opacity: 0.3,
    transformOrigin: 'left',
    pointerEvents: 'none',
  },
  fillOnRed: { backgroundColor: theme.dangerInk },
  label: { ...typography.button, fontWeight: '700', textAlign: 'center', flexShrink: 1, color: theme.dangerText },
  labelOnRed: { color: theme.dangerInk },
}));
