import { ScrollView, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { useLoaded } from '#/ui/loading';
import { RetryBox } from '#/ui/parts/RetryBox';
import { RowCard, SettingsRow } from '#/ui/settings';
import { radius, spacing, themedStyles, typography } from '#/ui/theme';
import { countActivity } from './activity';
import { getMyPosts } from './client';
import { OveloPage } from './OveloPage';

const loadActivity = (token: string) => countActivity((cursor) => getMyPosts(token, cursor));

/** The member's activity on Ovelo, with links to the about page and the questions. */
export function MyOveloScreen() {
  const styles = useStyles();
  const { navigate } = useStack();
  const t = useT();
  const { value, error, isLoading, reload } = useLoaded(loadActivity);
  useSecureScreen(true);
  return (
    <OveloPage tab="OveloMy" title={t('oveloNav.my_ovelo')}>
      <ScrollView contentContainerStyle={styles.page}>
        <Text style={styles.lead}>{t('myOvelo.your_activity_on_ovelo')}</Text>
        <View style={styles.counts}>
          <Count count={value?.published} label={t('myOvelo.posts_published')} />
          <Count count={value?.reactions} label={t('myOvelo.reactions_received')} />
        </View>
        <RetryBox message={error} onRetry={reload} busy={isLoading} />
        <Text role="heading" style={styles.section}>
          {t('myOvelo.ovelo')}
        </Text>
        <RowCard>
          <SettingsRow
            icon="information-circle-outline"
            label={t('myOvelo.about_ovelo')}
            onPress={() => navigate('OveloAbout')}
          />
          <SettingsRow icon="help-circle-outline" label={t('common.faqs')} onPress={() => navigate('OveloFaq')} />
        </RowCard>
      </ScrollView>
    </OveloPage>
  );
}

function Count({ count = '...', label }: { count?: number | string; label: string }) {
  const styles = useStyles();
  return (
    <View style={styles.count}>
      <Text style={styles.number}>{count}</Text>
      <Text style={styles.label}>{label}</Text>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  page: { gap: spacing.md, paddingHorizontal: spacing.lg, paddingTop: spacing.md, paddingBottom: spacing.lg },
  lead: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  counts: { flexDirection: 'row', gap: 12 },
  count: {
    flex: 1,
    alignItems: 'center',
    gap: spacing.xs,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  },
  number: { ...typography.h1, lineHeight: 36, fontVariant: ['tabular-nums'], color: theme.accent },
  label: { ...typography.small, lineHeight: 19, textAlign: 'center', color: theme.textSecondary },
  section: {
    marginTop: spacing.md,
    ...typography.small,
    lineHeight: 19,
    fontWeight: '600',
    letterSpacing: 1,
    textTransform: 'uppercase',
    color: theme.textSecondary,
  },
}));
