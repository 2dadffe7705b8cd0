import Ionicons from '@expo/vector-icons/Ionicons';
import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { radius, spacing, themedStyles, useTheme } from '#/ui/theme';
import type { ClientReport } from '../client';
import { formatDay } from '../dates';
import { Fact } from '../parts/Fact';
import { categoriesOf, categoryLabel, getCategoryOption } from '../vocabulary';

/** One report of a search's answer. */
export function ReportCard({ report, tint }: { report: ClientReport; tint: 'red' | 'green' }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const colour = tint === 'green' ? theme.success : theme.danger;
  const { location, incidentDate, details, photoUrls } = report;

  return (
    <View style={[styles.card, { borderLeftColor: colour }]}>
      <View style={styles.row}>
        {categoriesOf(report, tint).map((slug) => (
          <View key={slug} style={styles.category}>
            <Ionicons name={getCategoryOption(slug).icon} size={19} color={colour} />
            <Text style={[styles.label, { color: colour }]}>{categoryLabel(slug, t)}</Text>
          </View>
        ))}
      </View>
      {(location || incidentDate) && (
        <View style={styles.row}>
          {location && <Fact icon="location-outline" text={location} />}
          {incidentDate && <Fact icon="calendar-outline" text={formatDay(incidentDate)} />}
        </View>
      )}
      {details && <Text style={styles.details}>{details}</Text>}
      {photoUrls.length > 0 && (
        <View style={styles.photos}>
          <Fact icon="camera-outline" text={t('search.photos_attached', { count: photoUrls.length })} />
        </View>
      )}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  card: {
    gap: 10,
    padding: spacing.md,
    borderWidth: 1,
    borderColor: theme.border,
    borderLeftWidth: 4,
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  },
  row: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 14, rowGap: 6 },
  category: { flexDirection: 'row', gap: 8, maxWidth: '100%' },
  label: { flexShrink: 1, fontSize: 15, lineHeight: 21, fontWeight: '700' },
  details: { fontSize: 15, lineHeight: 23, color: theme.textPrimary },
  photos: {
    alignSelf: 'flex-start',
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderRadius: radius.pill,
    backgroundColor: theme.background,
  },
}));
