/*
 * Lists the member's own reports of one colour, red or green as given by the route, and loads
 * further pages while scrolling. useOwnReports supplies the rows, the loading flags and a single
 * tryAgain; the screen chooses between a placeholder, the list and its empty state. A press on a
 * row opens the report's detail screen with its id.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import { type RouteProp, useRoute } from '@react-navigation/native';
import { ActivityIndicator, FlatList, Pressable, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { type RootParamList, useSecureScreen, useStack } from '#/navigation';
import { EmptyState } from '#/ui/parts/EmptyState';
import { NotLoaded } from '#/ui/parts/NotLoaded';
import { RetryBox } from '#/ui/parts/RetryBox';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import type { ClientReport } from '../client';
import { formatDay } from '../dates';
import { CaveoPage } from '../parts/CaveoPage';
import { Fact } from '../parts/Fact';
import { categoriesOf, categoryLabel, flaggedIdentifierValue, getCategoryOption } from '../vocabulary';
import { useOwnReports } from './useOwnReports';

/**
 * Narrows what ReportRow accepts; the value itself comes from the route's params.
 */
type FlagType = 'red' | 'green';

/** Every flag of one colour that the member has filed. */
export function ViewAllReportsScreen() {
  const { params } = useRoute<RouteProp<RootParamList, 'ViewAllReports'>>();
  const { flagType } = params;
  const styles = useStyles();
  const { theme } = useTheme();
  const { goBack } = useStack();
  const t = useT();
  // items is missing until something has loaded, which is different from an empty list: the first
  // shows NotLoaded, the second EmptyState. An error that comes when there are items goes above
  // the list, so the rows stay readable. That box is busy during a first load and during a further
  // page alike.
  const { items, error, isLoading, isLoadingMore, loadMore, tryAgain } = useOwnReports(flagType);
  const isRed = flagType === 'red';
  useSecureScreen(true);

  // The threshold of 0.4 is a share of the visible height: in a list 800 high, loadMore is called
  // when the end is within 320. A windowSize of 7 keeps about three screens of rows drawn above
  // and below the visible one.
  return (
    <CaveoPage
      title={t('viewAllReports.your_flags', { flag: t(isRed ? 'viewAllReports.red' : 'viewAllReports.green') })}
      glyph={{ name: 'flag', color: isRed ? theme.danger : theme.success }}
      onBack={goBack}
    >
      {items && error && (
        <View style={styles.error}>
          <RetryBox message={error} onRetry={tryAgain} busy={isLoading || isLoadingMore} />
        </View>
      )}
      {!items ? (
        <NotLoaded error={error} onRetry={tryAgain} busy={isLoading} />
      ) : (
        <FlatList
          data={items}
          keyExtractor={({ id }) => id}
          renderItem={({ item }) => <ReportRow report={item} flagType={flagType} />}
          onEndReached={loadMore}
          onEndReachedThreshold={0.4}
          contentContainerStyle={styles.list}
          windowSize={7}
          ListEmptyComponent={
            <EmptyState
              icon="flag-outline"
              title={t('viewAllReports.empty', {
                flag: t(isRed ? 'viewAllReports.red_2' : 'viewAllReports.green_2'),
              })}
            />
          }
          ListFooterComponent={isLoadingMore ? <ActivityIndicator color={theme.accent} style={styles.spinner} /> : null}
        />
      )}
    </CaveoPage>
  );
}

/**
 * The colour and the categories follow the flagType of the screen, not a field of the report. Text
 * is cut to two lines for the categories and one for the contact detail, which keeps the rows of
 * similar height; the detail screen shows both in full.
 */
function ReportRow({ report, flagType }: { report: ClientReport; flagType: FlagType }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { navigate } = useStack();
  const t = useT();
  const color = flagType === 'red' ? theme.dangerText : theme.success;
  // May be empty, and then the icon is looked up for an empty slug and the label stays blank.
  const categories = categoriesOf(report, flagType);
  // A row without an incident date shows the day of filing instead, and || also covers an empty
  // string. The detail screen keeps the two apart, so a report filed on 3 May without an incident
  // date has 3 May here but no calendar fact there.
  const day = report.incidentDate || report.createdAt;
  return (
    <Pressable
      role="button"
      onPress={() => navigate('ReportDetail', { reportId: report.id })}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <Ionicons name={getCategoryOption(categories[0] ?? '').icon} size={22} color={color} />
      <View style={styles.words}>
        <Text style={[styles.label, { color }]} numberOfLines={2}>
          {categories.map((slug) => categoryLabel(slug, t)).join(', ')}
        </Text>
        <Text style={styles.about} numberOfLines={1}>
          {flaggedIdentifierValue(report.identifierType, report.valueNormalized)}
        </Text>
        <View style={styles.facts}>
          {report.location && <Fact icon="location-outline" text={report.location} />}
          {day && <Fact icon="calendar-outline" text={formatDay(day)} />}
        </View>
      </View>
      <Ionicons name="chevron-forward" size={18} color={theme.textMuted} />
    </Pressable>
  );
}

/**
 * flexGrow on list stretches the content to the full height, which gives the empty state the whole
 * page to sit in.
 */
const useStyles = themedStyles((theme) => ({
  error: { paddingHorizontal: spacing.lg, paddingTop: spacing.md },
  spinner: { marginVertical: spacing.xl },
  list: { flexGrow: 1, paddingHorizontal: spacing.lg, paddingVertical: spacing.sm },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingVertical: 14,
    borderBottomWidth: 1,
    borderColor: theme.border,
  },
  pressed: { opacity: 0.6 },
  words: { flex: 1, gap: 4 },
  label: { ...typography.bodyBold, lineHeight: 22 },
  about: { ...typography.body, lineHeight: 22, color: theme.textPrimary },
  facts: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 14, rowGap: 4 },
}));
