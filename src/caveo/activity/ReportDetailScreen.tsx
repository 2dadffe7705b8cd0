/*
 * Shows one report of the member's own with its facts, text, photos and later updates, and lets
 * the member add an update or ask for a withdrawal. The screen gets only an id from the route;
 * useReport supplies the report and two groups of state and actions, which are spread onto Updates
 * and WithdrawalSheet. The text of the report is only displayed here, so the two actions are the
 * ways to respond to it. Head, Updates and Section are drawn only once a report is there.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import { type RouteProp, useRoute } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { Image, ScrollView, Text, View } from 'react-native';
import logo from '#/assets/images/logo.png';
import { useT } from '#/i18n';
import { type RootParamList, useSecureScreen, useStack } from '#/navigation';
import { ErrorBanner } from '#/ui/kit';
import { ActionButton } from '#/ui/parts/ActionButton';
import { NotLoaded } from '#/ui/parts/NotLoaded';
import { RetryBox } from '#/ui/parts/RetryBox';
import { TextArea } from '#/ui/parts/TextArea';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import type { ClientReport } from '../client';
import { formatDay, formatDayAndTime } from '../dates';
import { CaveoPage } from '../parts/CaveoPage';
import { Fact } from '../parts/Fact';
import { categoriesOf, categoryLabel, flaggedIdentifierValue, getCategoryOption } from '../vocabulary';
import { useReport } from './useReport';
import { WithdrawalSheet } from './WithdrawalSheet';

/** One report of the member's own: what it says, and what has been added since. */
export function ReportDetailScreen() {
  // The report list navigates here with reportId alone, so the report is looked up by useReport
  // and not handed over from the row.
  const { params } = useRoute<RouteProp<RootParamList, 'ReportDetail'>>();
  const styles = useStyles();
  const { goBack } = useStack();
  const t = useT();
  // This error belongs to loading the report; update carries its own. Without a report the error
  // goes to NotLoaded, which takes the place of the content. With one, it goes to a RetryBox above
  // the content, so a failed reload does not hide what is already shown.
  const { report, error, isLoading, reload, update, withdrawal } = useReport(params.reportId);
  useSecureScreen(true);

  return (
    <CaveoPage title={t('reportDetail.report')} logo={logo} onBack={goBack}>
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.page}>
        {!report && <NotLoaded error={error} onRetry={reload} busy={isLoading} />}
        {report && (
          <>
            <RetryBox message={error} onRetry={reload} busy={isLoading} />
            <Head report={report} />
            {report.details && (
              <Section title={t('reportDetail.what_happened')}>
                <Text style={styles.text}>{report.details}</Text>
              </Section>
            )}
            {report.photoUrls.length > 0 && (
              <Section title={t('reportDetail.photos')}>
                <View style={styles.photos}>
                  {report.photoUrls.map((uri) => (
                    <Image
                      key={uri}
                      source={{ uri }}
                      alt={t('reportDetail.photos')}
                      aria-label={t('reportDetail.photos')}
                      style={styles.photo}
                    />
                  ))}
                </View>
              </Section>
            )}
            <Updates report={report} {...update} />
            <ActionButton
              label={t(
                withdrawal.hasRequested ? 'reportDetail.withdrawal_requested' : 'reportDetail.request_withdrawal',
              )}
              outlined
              tone="danger"
              disabled={withdrawal.hasRequested}
              onPress={() => withdrawal.setAsking(true)}
            />
          </>
        )}
      </ScrollView>
      <WithdrawalSheet {...withdrawal} />
    </CaveoPage>
  );
}

/**
 * Draws the categories, the reported contact detail, the place and time of the incident and the
 * day of filing. The facts row is left out when there is neither a place nor a day, so it adds no
 * empty gap.
 */
function Head({ report }: { report: ClientReport }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { flagType, location, incidentDate, incidentTime } = report;
  // Whatever is not green takes the danger colour, which the icon and the category names share.
  const color = flagType === 'green' ? theme.success : theme.dangerText;
  // The first category chooses the icon, while the heading names them all, joined by commas. With
  // no category the icon is looked up for an empty slug, so getCategoryOption has to return an
  // option even for one it does not know.
  const categories = categoriesOf(report, flagType);
  // A missing date stays falsy here and drops the calendar fact, and with it the time: an
  // incidentTime without a date is not shown. With both, the text is the day, a comma and the
  // translated time.
  const day = incidentDate && formatDay(incidentDate);
  return (
    <View style={styles.head}>
      <View style={styles.lead}>
        <Ionicons name={getCategoryOption(categories[0] ?? '').icon} size={30} color={color} />
        <View style={styles.words}>
          <Text role="heading" style={[styles.categories, { color }]}>
            {categories.map((slug) => categoryLabel(slug, t)).join(', ')}
          </Text>
          <Text style={styles.about}>{flaggedIdentifierValue(report.identifierType, report.valueNormalized)}</Text>
        </View>
      </View>
      {(location || day) && (
        <View style={styles.facts}>
          {location && <Fact icon="location-outline" text={location} />}
          {day && (
            <Fact
              icon="calendar-outline"
              text={incidentTime ? `${day}, ${t('reportDetail.incidenttime', { incidentTime })}` : day}
            />
          )}
        </View>
      )}
      <Text style={styles.filed}>{t('reportDetail.filed', { at: formatDayAndTime(report.createdAt) })}</Text>
    </View>
  );
}

/**
 * Taken from what useReport returns, so a field added to its update group is typed here without a
 * second declaration. The report is passed beside the group.
 */
type UpdatesProps = ReturnType<typeof useReport>['update'] & { report: ClientReport };

/**
 * Holds no state: the draft, its error and the busy flag come in as props, and the list comes from
 * the report. A new update therefore appears only once the report itself contains it. The section
 * is drawn even with no updates, since it also holds the field for adding one.
 */
function Updates({ report, note, setNote, error, isAdding, add }: UpdatesProps) {
  const styles = useStyles();
  const t = useT();
  const { updates } = report;
  return (
    <Section title={t('reportDetail.updates')}>
      {updates.length === 0 && <Text style={styles.filed}>{t('reportDetail.no_updates_added_yet')}</Text>}
      {updates.map((update) => (
        <View key={update.id} style={styles.update}>
          <Text style={styles.filed}>{formatDayAndTime(update.createdAt)}</Text>
          <Text style={styles.text}>{update.note}</Text>
        </View>
      ))}
      <ErrorBanner message={error} />
      <TextArea
        aria-label={t('reportDetail.add_update')}
        placeholder={t('reportDetail.add_an_update_eg_this')}
        value={note}
        onChangeText={setNote}
      />
      <ActionButton label={t('reportDetail.add_update')} busy={isAdding} onPress={add} />
    </Section>
  );
}

/**
 * Puts the same heading and spacing around a block. It draws the title even when children is
 * empty, so the caller has to leave out a section with nothing in it, as the screen does for
 * details and photos.
 */
function Section({ title, children }: { title: string; children: ReactNode }) {
  const styles = useStyles();
  return (
    <View style={styles.section}>
      <Text role="heading" aria-level={2} style={styles.title}>
        {title}
      </Text>
      {children}
    </View>
  );
}

/**
 * flexGrow lets short content, such as NotLoaded, fill the height of the page. In words, flex: 1
 * makes long category names wrap beside the icon. The photos need their fixed 104 by 104, because
 * React Native does not take the size of a remote image from the image itself.
 */
const useStyles = themedStyles((theme) => ({
  page: {
    flexGrow: 1,
    gap: spacing.lg,
    paddingHorizontal: spacing.lg,
    paddingTop: spacing.md,
    paddingBottom: spacing.lg,
  },
  head: { gap: 10 },
  lead: { flexDirection: 'row', gap: 14 },
  words: { flex: 1, gap: 4 },
  categories: { ...typography.h3, lineHeight: 26 },
  about: { ...typography.body, lineHeight: 22, color: theme.textPrimary },
  facts: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 14, rowGap: 6 },
  filed: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  section: { gap: 12 },
  title: { ...typography.small, letterSpacing: 0.8, textTransform: 'uppercase', color: theme.textSecondary },
  text: { ...typography.body, lineHeight: 22, color: theme.textPrimary },
  photos: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  photo: { width: 104, height: 104, borderRadius: radius.sm, backgroundColor: theme.surface },
  update: {
    gap: 6,
    padding: 14,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  },
}));
