import Ionicons from '@expo/vector-icons/Ionicons';
import type { ComponentProps } from 'react';
import { ActivityIndicator, Pressable, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useT } from '#/i18n';
import { useStack } from '#/navigation';
import { PageBody } from '#/ui/parts/PageBody';
import { radius, spacing, themedStyles, useTheme } from '#/ui/theme';

/** The ground of every page about an alarm. */
export function RedPage(props: ComponentProps<typeof PageBody>) {
  const styles = useStyles();
  const insets = useSafeAreaInsets();
  return (
    <View style={[styles.page, { paddingTop: insets.top, paddingBottom: insets.bottom }]}>
      <PageBody {...props} />
    </View>
  );
}

export function RedSpinner() {
  const { theme } = useTheme();
  return <ActivityIndicator size="large" color={theme.dangerInk} />;
}

export const WaitingPage = () => (
  <RedPage centred>
    <RedSpinner />
  </RedPage>
);

export function RedLink({ label, onPress }: { label: string; onPress: () => void }) {
  const styles = useStyles();
  return (
    <Pressable role="button" onPress={onPress} style={({ pressed }) => [styles.link, pressed && styles.pressed]}>
      <Text style={styles.linkLabel}>{label}</Text>
    </Pressable>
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
  link: { minHeight: 48, alignItems: 'center', justifyContent: 'center', paddingHorizontal: spacing.md },
  linkLabel: { fontSize: 16, fontWeight: '700', textAlign: 'center', color: theme.dangerInk },
  pressed: { opacity: 0.6 },
  card: {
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
  cardLabel: { flex: 1, fontSize: 16, fontWeight: '600', color: theme.dangerInk },
}));
