import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, Text, View } from 'react-native';
import { type TextKey, useT } from '#/i18n';
import { useStack } from '#/navigation';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import type { ClientReport } from '../client';
import {
  categoriesOf,
  categoryLabel,
  categoryShortLabel,
  flaggedIdentifierValue,
  getCategoryOption,
} from '../vocabulary';
import type { Tone } from './fields';

interface Props {
  /** null: not known yet, so there is nothing to say of them. */
  reports: ClientReport[] | null;
  flagType: 'red' | 'green';
  tone: Tone;
  title: TextKey;
  empty: TextKey;
  viewAll: TextKey;
}

/** The last flags that the member has filed, under the form for the next one. */
export function LatestFlags({ reports, flagType, tone, title, empty, viewAll }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { navigate } = useStack();
  const t = useT();
  if (!reports) return null;
  return (
    <View style={styles.section}>
      <Text role="heading" aria-level={2} style={styles.title}>
        {t(title)}
      </Text>
      {reports.length === 0 ? (
        <Text style={styles.empty}>{t(empty)}</Text>
      ) : (
        <>
          {reports.map((report) => (
            <LatestFlag key={report.id} report={report} flagType={flagType} tone={tone} />
          ))}
          <Pressable role="button" onPress={() => navigate('ViewAllReports', { flagType })} style={styles.all}>
            <Text style={[styles.allLabel, { color: theme[tone] }]}>{t(viewAll)}</Text>
            <Ionicons name="arrow-forward" size={16} color={theme[tone]} />
          </Pressable>
        </>
      )}
    </View>
  );
}

function LatestFlag({ report, flagType, tone }: { report: ClientReport; flagType: 'red' | 'green'; tone: Tone }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { navigate } = useStack();
  const t = useT();
  const categories = categoriesOf(report, flagType);
  const label =
    flagType === 'red'
      ? categoryLabel(report.category, t)
      : categories.map((slug) => categoryShortLabel(slug, t)).join(' · ');
  return (
    <Pressable
      role="button"
      onPress={() => navigate('ReportDetail', { reportId: report.id })}
      style={({ pressed }) => [styles.card, pressed && styles.pressed]}
    >
      <Ionicons name={getCategoryOption(categories[0] ?? '').icon} size={22} color={theme[tone]} />
      <View style={styles.words}>
        <Text style={[styles.label, { color: theme[tone] }]} numberOfLines={flagType === 'green' ? 1 : undefined}>
          {label}
        </Text>
        <Text style={styles.about} numberOfLines={1}>
          {flaggedIdentifierValue(report.identifierType, report.valueNormalized)}
        </Text>
      </View>
      <Ionicons name="chevron-forward" size={16} color={theme.textMuted} />
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  section: { gap: 10, paddingTop: spacing.sm },
  title: { ...typography.small, letterSpacing: 0.8, textTransform: 'uppercase', color: theme.textSecondary },
  empty: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  card: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  },
  pressed: { opacity: 0.7 },
  words: { flex: 1, gap: 2 },
  label: { ...typography.bodyBold, lineHeight: 22 },
  about: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  all: {
    flexDirection: 'row',
    alignSelf: 'center',
    alignItems: 'center',
    gap: 6,
    minHeight: 48,
    paddingHorizontal: 20,
  },
  allLabel: { ...typography.bodyBold },
}));
