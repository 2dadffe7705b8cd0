/*
 * Shows the member's logged searches as one flat list of year rows, month headings and searches.
 * The history is loaded in one go; buildRows turns it and the set of opened years into rows, and
 * Row picks the component for each kind. Pressing a year changes only that set, and the next
 * render builds the rows again without a new request.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import { useState } from 'react';
import { FlatList, Pressable, Text, View } from 'react-native';
import logo from '#/assets/images/logo.png';
import { useT } from '#/i18n';
import { useStack } from '#/navigation';
import { useLoaded } from '#/ui/loading';
import { EmptyState } from '#/ui/parts/EmptyState';
import { NotLoaded } from '#/ui/parts/NotLoaded';
import { RetryBox } from '#/ui/parts/RetryBox';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { getSearchHistory, type SearchLogEntry } from '../client';
import { CaveoPage } from '../parts/CaveoPage';
import { VerdictLine } from '../parts/VerdictLine';
import { displayIdentifierValue } from '../vocabulary';
import { buildRows, type HistoryRow } from './searchRows';

/** Every search of the member, as the back end has logged it. */
export function ViewAllSearchesScreen() {
  const styles = useStyles();
  const { goBack } = useStack();
  const t = useT();
  const { value, error, isLoading, reload } = useLoaded(getSearchHistory);
  // Lives in this component, so the choice of years is gone once the screen is unmounted.
  const [openYears, setOpenYears] = useState<ReadonlySet<number>>(new Set());

  function pressYear(year: number) {
    // A copy is needed because React compares state by identity: changing openYears in place and
    // setting it again would not cause a render.
    const next = new Set(openYears);
    // delete returns true when the year was in the set, so one call both tests and closes. With
    // 2024 open, pressing 2024 leaves an empty set, and pressing 2023 gives 2024 and 2023: several
    // years can be open together.
    if (!next.delete(year)) next.add(year);
    setOpenYears(next);
  }

  // The index is added to each key, so two rows with the same key cannot collide. It also means
  // that rows below a toggled year get new keys and are mounted afresh, so a row must not keep
  // state of its own; whether a year is open is kept in the screen for that reason to hold.
  return (
    <CaveoPage title={t('viewAllSearches.your_searches')} logo={logo} onBack={goBack}>
      {value && error && (
        <View style={styles.error}>
          <RetryBox message={error} onRetry={reload} busy={isLoading} />
        </View>
      )}
      {!value ? (
        <NotLoaded error={error} onRetry={reload} busy={isLoading} />
      ) : (
        <FlatList
          data={buildRows(value, openYears)}
          keyExtractor={({ key }, index) => `${key}-${index}`}
          renderItem={({ item }) => <Row row={item} onPressYear={pressYear} />}
          contentContainerStyle={styles.list}
          ListEmptyComponent={
            <EmptyState icon="search-outline" title={t('viewAllSearches.numbers_usernames_and_emails_you')} />
          }
        />
      )}
    </CaveoPage>
  );
}

/**
 * useStyles has to stay above the early returns, since hooks must run in the same order on each
 * render. The checks on kind narrow the type step by step, and what is neither a year nor an item
 * is drawn as a heading with its label.
 */
function Row({ row, onPressYear }: { row: HistoryRow; onPressYear: (year: number) => void }) {
  const styles = useStyles();
  if (row.kind === 'year') return <YearRow row={row} onPress={() => onPressYear(row.year)} />;
  if (row.kind === 'item') return <SearchRow entry={row.entry} />;
  return (
    <Text role="heading" aria-level={2} style={styles.month}>
      {row.label}
    </Text>
  );
}

/**
 * Extract picks the year variant out of HistoryRow, so year, count and expanded can be read
 * without another check. expanded comes from the row and drives both the arrow and what a screen
 * reader announces.
 */
function YearRow({ row, onPress }: { row: Extract<HistoryRow, { kind: 'year' }>; onPress: () => void }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { year, count, expanded } = row;
  return (
    <Pressable
      role="button"
      aria-expanded={expanded}
      onPress={onPress}
      style={({ pressed }) => [styles.year, pressed && styles.pressed]}
    >
      <Text style={styles.yearLabel}>{t('viewAllSearches.year_count', { year, count })}</Text>
      <Ionicons name={expanded ? 'chevron-up' : 'chevron-down'} size={18} color={theme.textMuted} />
    </Pressable>
  );
}

/**
 * Any outcome other than "flagged" is drawn as clear. The count is passed on in both cases, and
 * VerdictLine decides how to use it.
 */
function SearchRow({ entry }: { entry: SearchLogEntry }) {
  const styles = useStyles();
  return (
    <VerdictLine verdict={entry.outcome === 'flagged' ? 'flagged' : 'clear'} count={entry.reportCount}>
      <Text style={styles.value}>{displayIdentifierValue(entry.type, entry.valueNormalized)}</Text>
    </VerdictLine>
  );
}

/**
 * In yearLabel, flex: 1 takes up the free width and pushes the arrow to the right edge.
 */
const useStyles = themedStyles((theme) => ({
  error: { paddingHorizontal: spacing.lg, paddingTop: spacing.md },
  list: { flexGrow: 1, paddingHorizontal: spacing.lg, paddingTop: spacing.xs, paddingBottom: spacing.lg },
  month: {
    paddingTop: 12,
    paddingBottom: 6,
    ...typography.small,
    letterSpacing: 0.8,
    textTransform: 'uppercase',
    color: theme.textSecondary,
  },
  year: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginTop: 12,
    paddingHorizontal: 14,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  },
  pressed: { opacity: 0.7 },
  yearLabel: { flex: 1, ...typography.bodyBold, color: theme.textPrimary },
  value: { ...typography.body, lineHeight: 22, color: theme.textPrimary },
}));
