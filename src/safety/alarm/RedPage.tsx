import Ionicons from '@expo/vector-icons/Ionicons';
import type { ComponentProps, ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useT } from '#/i18n';
import { useStack } from '#/navigation';
import { PageBody } from '#/ui/parts/PageBody';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { BarBand } from '../parts/BarBand';

interface Props extends ComponentProps<typeof PageBody> {
  /** Stands in the tab bar's place, where only what raises an alarm may be. */
  raise?: ReactNode;
}

/** The ground of every page about an alarm. */
export function RedPage({ raise, ...body }: Props) {
  const styles = useStyles();
  const insets = useSafeAreaInsets();
  return (
    <View style={[styles.page, { paddingTop: insets.top, paddingBottom: insets.bottom }]}>
      <PageBody {...body} />
      <BarBand>{raise}</BarBand>
    </View>
  );
}

/** Leads to the card that speaks for the user when she calls 999. */
export function CardLink({ address }: { address?: string }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { navigate } = useStack();
  const t = useT();
  return (
    <Pressable
      role="button"
      onPress={() => navigate('NineNineNine', address === undefined ? undefined : { address })}
      style={({ pressed }) => [styles.card, pressed && styles.pressed]}
    >
      <Ionicons aria-hidden name="call-outline" size={20} color={theme.dangerInk} />
      <Text style={styles.cardLabel}>{t('panic.show_999_card')}</Text>
      <Ionicons aria-hidden name="chevron-forward" size={18} color={theme.dangerInk} />
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  page: { flex: 1, paddingHorizontal: spacing.lg, backgroundColor: theme.danger },
  pressed: { opacity: 0.6 },
  card: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 52,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderRadius: radius.md,
    borderWidth: 1.5,
    borderColor: 'rgba(255,255,255,0.55)',
  },
  cardLabel: { flex: 1, ...typography.button, color: theme.dangerInk },
}));
