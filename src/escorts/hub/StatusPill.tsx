import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { themedStyles, typography, useTheme } from '#/ui/theme';

const STATES = {
  live: { label: 'Live', tone: 'success' },
  pending_approval: { label: 'In review', tone: 'soon' },
  suspended: { label: 'Suspended', tone: 'dangerText' },
  none: { label: 'Not started', tone: 'textSecondary' },
} as const;

interface Props {
  status: string;
  /** A live listing that is paused reads as paused. */
  isPaused?: boolean;
  draftLabel?: string;
}

/** The listing's state. States that the app does not know read as a draft. */
export function StatusPill({ status, isPaused = false, draftLabel = 'Draft' }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const known = Object.hasOwn(STATES, status) && STATES[status as keyof typeof STATES];
  const { label, tone } =
    status === 'live' && isPaused
      ? { label: t('escortsListing.listing_paused'), tone: 'warning' as const }
      : known || { label: draftLabel, tone: 'textSecondary' as const };
  return (
    <View style={[styles.pill, { borderColor: theme[tone] }]}>
      <Text style={[styles.label, { color: theme[tone] }]}>{label}</Text>
    </View>
  );
}

const useStyles = themedStyles(() => ({
  pill: { alignSelf: 'flex-start', borderWidth: 1, borderRadius: 12, paddingHorizontal: 10, paddingVertical: 2 },
  label: { ...typography.caption, lineHeight: 18, fontWeight: '700' },
}));
