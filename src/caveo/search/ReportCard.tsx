import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import type { ClientReport } from '../client';
import { formatDay } from '../dates';
import { CategoryLabel } from '../parts/CategoryLabel';
import { Fact } from '../parts/Fact';
import { categoriesOf, categoryLabel, getCategoryOption } from '../vocabulary';

/** One report of a search's answer. */
export function ReportCard({ report, tint }: { report: ClientReport; tint: 'red' | 'green' }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const color = tint === 'green' ? theme.success : theme.danger;
  const { location, incidentDate, details, photoUrls } = report;

  return (
    <View style={[styles.card, { borderLeftColor: color }]}>
      <View style={styles.row}>
        {categoriesOf(report, tint).map((slug) => (
          <CategoryLabel key={slug} icon={getCategoryOption(slug).icon} tint={tint}>
            {categoryLabel(slug, t)}
          </CategoryLabel>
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
  details: { ...typography.body, lineHeight: 22, color: theme.textPrimary },
  photos: {
    alignSelf: 'flex-start',
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderRadius: radius.pill,
    backgroundColor: theme.background,
  },
}));
