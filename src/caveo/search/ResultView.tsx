import Ionicons from '@expo/vector-icons/Ionicons';
import { type ReactNode, useDeferredValue } from 'react';
import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { useStack } from '#/navigation';
import { BackButton } from '#/ui/kit';
import { ActionButton } from '#/ui/parts/ActionButton';
import { useColumn } from '#/ui/parts/useColumn';
import { useTakesFocus } from '#/ui/reader';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { ShareCardButton } from '../card/ShareCardButton';
import type { ClientReport } from '../client';
import { normaliseGB } from '../lookup';
import { Verdict } from '../parts/Verdict';
import { displayIdentifierValue } from '../vocabulary';
import { ReportCard } from './ReportCard';
import { type SearchAnswer, viewOf } from './useSearch';

/** The answer to a search: red flags, green flags or none. */
export function ResultView({ answer, onBack }: { answer: SearchAnswer; onBack: () => void }) {
  const styles = useStyles();
  const view = viewOf(answer);
  const heading = useTakesFocus(answer);
  return (
    <>
      <BackButton onPress={onBack} />
      <Text ref={heading} role="heading" style={styles.subject}>
        {displayIdentifierValue(answer.type, asKnown(answer))}
      </Text>
      {view === 'flagged' && <Flagged answer={answer} />}
      {view === 'greenOnly' && <GreenOnly answer={answer} />}
      {view === 'clear' && <Clear />}
      <FlagButtons answer={answer} />
    </>
  );
}

/** However a number was typed, its mask shows the same figures of it. */
const asKnown = ({ type, searched }: SearchAnswer) =>
  (type === 'phone' && normaliseGB(searched)?.e164.slice(1)) || searched;

function Flagged({ answer }: { answer: SearchAnswer }) {
  const t = useT();
  const { redFlags, greenFlags } = answer;
  return (
    <>
      <CountsLine redCount={redFlags.length} greenCount={greenFlags.length} />
      <Verdict tone="danger" icon="warning-outline">
        {t('search.high_risk_do_not_engage')}
      </Verdict>
      <Section title={t('search.red_flags')}>
        <Reports reports={redFlags} tint="red" />
      </Section>
      <ShareCardButton answer={answer} />
      {greenFlags.length > 0 && (
        <Section title={t('search.green_flags')} note={t('search.a_good_experience_reported_by')}>
          <Reports reports={greenFlags} tint="green" />
        </Section>
      )}
    </>
  );
}

function GreenOnly({ answer: { greenFlags } }: { answer: SearchAnswer }) {
  const styles = useStyles();
  const t = useT();
  return (
    <>
      <CountsLine redCount={0} greenCount={greenFlags.length} />
      <Verdict tone="success" icon="happy-outline">
        {t('search.green_experiences', { count: greenFlags.length })}
      </Verdict>
      <Text style={styles.note}>{t('search.a_good_experience_reported_by_2')}</Text>
      <Reports reports={greenFlags} tint="green" />
    </>
  );
}

function Clear() {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  return (
    <>
      <Text style={styles.counts}>{t('search.no_reports_found')}</Text>
      <Verdict tone="success" icon="checkmark-circle-outline">
        {t('search.not_on_the_caveo')}
      </Verdict>
      <View style={styles.clear}>
        <Ionicons name="shield-checkmark-outline" size={64} color={theme.success} />
        <Text style={styles.clearTitle}>{t('search.appears_clear')}</Text>
        <Text style={styles.clearNote}>{t('search.no_reports_have_been_filed')}</Text>
      </View>
    </>
  );
}

export function CountsLine({ redCount, greenCount }: { redCount: number; greenCount: number }) {
  const styles = useStyles();
  const t = useT();
  const counts = [
    redCount > 0 && t('search.red_flags', { count: redCount }),
    greenCount > 0 && t('search.green_experiences', { count: greenCount }),
  ].filter(Boolean);
  return counts.length > 0 && <Text style={styles.counts}>{counts.join(' · ')}</Text>;
}

function Section({ title, note, children }: { title: string; note?: string; children: ReactNode }) {
  const styles = useStyles();
  return (
    <View style={styles.section}>
      <Text role="heading" aria-level={2} style={styles.heading}>
        {title}
      </Text>
      {note && <Text style={styles.note}>{note}</Text>}
      {children}
    </View>
  );
}

/** More than fill a window. */
const FIRST_REPORTS = 8;

/** Hundreds of reports take seconds to draw: the verdict does not wait for them. */
function Reports({ reports, tint }: { reports: ClientReport[]; tint: 'red' | 'green' }) {
  const drawn = useDeferredValue(reports, reports.slice(0, FIRST_REPORTS));
  return drawn.map((report) => <ReportCard key={report.id} report={report} tint={tint} />);
}

function FlagButtons({ answer }: { answer: SearchAnswer }) {
  const styles = useStyles();
  const { navigate } = useStack();
  const t = useT();
  const column = useColumn(156);
  const about = { prefillType: answer.type, prefillValue: answer.searched };
  return (
    <View style={styles.buttons}>
      <ActionButton
        label={t('search.file_a_red_flag')}
        icon="flag-outline"
        tone="danger"
        outlined
        onPress={() => navigate('ReportForm', about)}
        style={[column, styles.flag]}
      />
      <ActionButton
        label={t('search.file_a_green_flag')}
        icon="flag-outline"
        tone="success"
        outlined
        onPress={() => navigate('GreenFlagForm', about)}
        style={[column, styles.flag]}
      />
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  subject: { ...typography.h1, color: theme.textPrimary },
  counts: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  section: { gap: 12 },
  heading: { ...typography.h3, color: theme.textPrimary },
  note: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  clear: { alignItems: 'center', gap: 10, paddingVertical: spacing.lg },
  clearTitle: { ...typography.h2, textAlign: 'center', color: theme.textPrimary },
  clearNote: { ...typography.body, lineHeight: 23, textAlign: 'center', color: theme.textSecondary },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  flag: { paddingHorizontal: spacing.xs },
}));
