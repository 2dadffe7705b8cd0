import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { BalancedText } from '#/platform/balancedText';
import { Card } from '#/ui/kit';
import { radius, spacing, themedStyles, typography } from '#/ui/theme';
import { SettingsPage } from '../parts/SettingsPage';

/** The same in every language. */
const PRICING = [
  {
    key: 'caveo',
    name: 'Caveo by Kestrava',
    model: 'Subscription',
    body: 'Free during our launch period. After that, Caveo runs on a simple monthly subscription of £4.99/month. No hidden fees.',
  },
  {
    key: 'metrova',
    name: 'Metrova by Kestrava',
    model: 'Commission',
    body: 'Free to join and browse. When a booking completes, Metrova takes a small percentage of the booking value. No subscriptions, no listing fees for guests.',
  },
];

export function PricingScreen() {
  const t = useT();
  const styles = useStyles();
  return (
    <SettingsPage title={t('pricing.pricing')}>
      <BalancedText style={styles.lead}>{t('pricing.what_each_app_costs_and')}</BalancedText>
      {PRICING.map(({ key, name, model, body }) => (
        <Card key={key} style={styles.card}>
          <View style={styles.head}>
            <Text style={styles.name}>{name}</Text>
            <Text style={styles.model}>{model}</Text>
          </View>
          <Text style={styles.body}>{body}</Text>
        </Card>
      ))}
      <BalancedText style={styles.footnote}>{t('pricing.more_apps_are_on_the')}</BalancedText>
    </SettingsPage>
  );
}

const useStyles = themedStyles((theme) => ({
  lead: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  card: { gap: 10 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  name: { ...typography.bodyBold, flex: 1, fontWeight: '700', color: theme.textPrimary },
  model: {
    paddingHorizontal: 10,
    paddingVertical: 4,
    ...typography.caption,
    fontWeight: '600',
    color: theme.accent,
    borderWidth: 1,
    borderColor: theme.accent,
    borderRadius: radius.md,
  },
  body: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  footnote: {
    ...typography.caption,
    lineHeight: 18,
    marginTop: spacing.sm,
    paddingHorizontal: spacing.md,
    textAlign: 'center',
    color: theme.textSecondary,
  },
}));
