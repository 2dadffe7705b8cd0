/*
 * Shows three counts of the member's activity on Caveo, each of which opens the matching list, and
 * below them the rows for the About and FAQ screens. loadCounts merges two requests into one
 * value, useLoaded holds that value with its error and reload, and Count draws one number. The
 * cards are drawn whether or not the load has succeeded, so the lists can be reached even after an
 * error.
 */
import { Pressable, ScrollView, Text, View } from 'react-native';
import logo from '#/assets/images/logo.png';
import { type TextKey, useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { useLoaded } from '#/ui/loading';
import { RetryBox } from '#/ui/parts/RetryBox';
import { useColumn } from '#/ui/parts/useColumn';
import { RowCard, SettingsRow } from '#/ui/settings';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { getMyFlagCounts, getSearchHistory } from '../client';
import { CaveoPage } from '../parts/CaveoPage';

async function loadCounts(token: string) {
  // Both requests run side by side, and if either fails the whole load fails, so the cards never
  // mix loaded and missing counts. There is no separate count for searches: the history is fetched
  // and its length taken, so a list of 12 entries gives a searchCount of 12.
  const [flags, searches] = await Promise.all([getMyFlagCounts(token), getSearchHistory(token)]);
  return { ...flags, searchCount: searches.length };
}

/** Caveo's profile tab: how many flags and searches the member has made, and what to know about Caveo. */
export function ProfileScreen() {
  const styles = useStyles();
  const { theme } = useTheme();
  const { navigate } = useStack();
  const t = useT();
  // value is read with ?. below because it has nothing to offer before the first load ends.
  const { value, error, isLoading, reload } = useLoaded(loadCounts);
  useSecureScreen(false);

  return (
    <CaveoPage tab="Profile" title={t('caveoNav.my_caveo')} logo={logo}>
      <ScrollView contentContainerStyle={styles.page}>
        <Text style={styles.subtitle}>{t('profile.your_reporting_activity_on_caveo')}</Text>
        <View style={styles.counts}>
          <Count
            count={value?.redFlagCount}
            label="profile.red_flags_filed"
            color={theme.dangerText}
            onPress={() => navigate('ViewAllReports', { flagType: 'red' })}
          />
          <Count
            count={value?.greenFlagCount}
            label="profile.green_flags_filed"
            color={theme.success}
            onPress={() => navigate('ViewAllReports', { flagType: 'green' })}
          />
          <Count
            count={value?.searchCount}
            label="profile.searches_made"
            color={theme.accent}
            onPress={() => navigate('ViewAllSearches')}
          />
        </View>
        <RetryBox message={error} onRetry={reload} busy={isLoading} />
        <Text role="heading" aria-level={2} style={styles.title}>
          {t('profile.caveo')}
        </Text>
        <RowCard>
          <SettingsRow
            icon="information-circle-outline"
            label={t('profile.about_caveo')}
            onPress={() => navigate('About')}
          />
          <SettingsRow icon="help-circle-outline" label={t('common.faqs')} onPress={() => navigate('Faq')} />
        </RowCard>
      </ScrollView>
    </CaveoPage>
  );
}

interface CountProps {
  /** Unknown until it has loaded. */
  count?: number;
  /**
   * A key and not a finished text: Count translates it together with the number, so the wording
   * can depend on how many there are.
   */
  label: TextKey;
  color: string;
  onPress: () => void;
}

/**
 * An unknown count shows as "..." but goes into the label as 0, since the translation needs a
 * number. A loaded 0 shows as 0, because ?? replaces only null and undefined.
 */
function Count({ count, label, color, onPress }: CountProps) {
  const styles = useStyles();
  const t = useT();
  const column = useColumn(80);
  return (
    <Pressable
      role="button"
      onPress={onPress}
      style={({ pressed }) => [styles.count, column, pressed && styles.pressed]}
    >
      <Text style={[styles.number, { color }]}>{count ?? '...'}</Text>
      <Text style={styles.countLabel}>{t(label, { count: count ?? 0 })}</Text>
    </Pressable>
  );
}

/**
 * In title, the spread of typography.small comes before letterSpacing and the color, so these win
 * over whatever the shared style sets for them.
 */
const useStyles = themedStyles((theme) => ({
  page: { gap: spacing.md, paddingHorizontal: spacing.lg, paddingTop: spacing.md, paddingBottom: spacing.lg },
  subtitle: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  counts: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  count: {
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 6,
    paddingVertical: 20,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  },
  pressed: { opacity: 0.7 },
  number: { ...typography.h1, lineHeight: 36, fontVariant: ['tabular-nums'] },
  countLabel: { ...typography.caption, lineHeight: 18, textAlign: 'center', color: theme.textSecondary },
  title: {
    paddingTop: spacing.md,
    ...typography.small,
    letterSpacing: 0.8,
    textTransform: 'uppercase',
    color: theme.textSecondary,
  },
}));
