/*
 * Shows the state of the check as a pressable card: off, on, or on with a count of flagged
 * numbers, which turns the card to the danger colours. It keeps no state of its own; everything
 * comes from `useCheckCard` through the props. A press calls `open`, and while `isAsking` is true
 * the intro sheet lies over the page and hands its answer back to the same hook.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { CheckIntroSheet } from './CheckIntroSheet';
import type { useCheckCard } from './useCheckCard';

/** The search page's card for the check of recent texts and calls. */
export function CheckCard(check: ReturnType<typeof useCheckCard>) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  // The count matters only while the check is on, so a count left from before cannot colour a card
  // that says "off".
  const hasFlagged = check.isOn && check.flagged > 0;
  const state = check.isOn ? t('caveoCheck.on') : t('caveoCheck.off');
  return (
    <>
      <Pressable
        role="button"
        onPress={check.open}
        style={({ pressed }) => [styles.card, hasFlagged && styles.danger, pressed && styles.pressed]}
      >
        <Ionicons name="chatbubbles-outline" size={24} color={hasFlagged ? theme.danger : theme.accent} />
        <View style={styles.words}>
          <Text style={styles.title}>{t('caveoCheck.card_title')}</Text>
          <Text style={[styles.state, hasFlagged && styles.flagged]}>
            {hasFlagged ? t('caveoCheck.card_flagged', { count: check.flagged }) : state}
          </Text>
        </View>
        <Ionicons name="chevron-forward" size={18} color={hasFlagged ? theme.danger : theme.textMuted} />
      </Pressable>
      <CheckIntroSheet isOpen={check.isAsking} error={check.error} onTurnOn={check.turnOn} onClose={check.close} />
    </>
  );
}

/**
 * `danger` and `flagged` hold only what differs. They work because they come after `card` and
 * `state` in the style arrays, where the later value wins.
 */
const useStyles = themedStyles((theme) => ({
  card: {
    minHeight: 68,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingHorizontal: spacing.md,
    paddingVertical: 12,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  },
  danger: { borderColor: theme.danger, backgroundColor: theme.dangerBg },
  pressed: { opacity: 0.7 },
  words: { flex: 1, gap: 2 },
  title: { ...typography.bodyBold, lineHeight: 22, color: theme.textPrimary },
  state: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  flagged: { fontWeight: '700', color: theme.dangerText },
}));
