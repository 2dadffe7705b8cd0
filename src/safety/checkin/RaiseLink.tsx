import Ionicons from '@expo/vector-icons/Ionicons';
import { useState } from 'react';
import { Animated, Pressable, StyleSheet, Text, type ViewStyle } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { useT } from '#/i18n';
import { openOutcome, useStack } from '#/navigation';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { raise } from '../alarm/raise';
import { useHold } from '../hold/useHold';

/**
 * Leads to the page that raises the alarm. It stands in the tab bar's place: held for two seconds, as the bar would be,
 * it raises the alarm at once.
 */
export function RaiseLink({ checkinId }: { checkinId?: string }) {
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
        if (!hold.takePress(event)) navigate('AlarmPress', checkinId ? { sessionId: checkinId } : undefined);
      }}
      style={[styles.link, { touchAction: 'none', userSelect: 'none' } as ViewStyle]}
    >
      <Animated.View style={[styles.fill, { transform: [{ scaleX: progress }] }]} />
      <Ionicons aria-hidden name="warning" size={20} color={theme.dangerText} />
      <Text style={styles.label}>{t(isRaising ? 'countdown.hint' : 'armed.raise_now')}</Text>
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
  fill: {
    ...StyleSheet.absoluteFill,
    backgroundColor: theme.danger,
    opacity: 0.3,
    transformOrigin: 'left',
    pointerEvents: 'none',
  },
  label: { ...typography.button, fontWeight: '700', textAlign: 'center', flexShrink: 1, color: theme.dangerText },
}));
