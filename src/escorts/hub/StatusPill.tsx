import { Text, View } from 'react-native';
import { themedStyles, useTheme } from '#/ui/theme';

const STATES = {
  live: { label: 'Live', tone: 'success' },
  pending_approval: { label: 'In review', tone: 'soon' },
  suspended: { label: 'Suspended', tone: 'danger' },
  none: { label: 'Not started', tone: 'textMuted' },
} as const;

/** Where the listing stands; a state that the app doesn't know is a draft. */
export function StatusPill({ status, draftLabel = 'Draft' }: { status: string; draftLabel?: string }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const state = Object.hasOwn(STATES, status) && STATES[status as keyof typeof STATES];
  const { label, tone } = state || { label: draftLabel, tone: 'textMuted' as const };
  return (
    <View style={[styles.pill, { borderColor: theme[tone] }]}>
      <Text style={[styles.label, { color: theme[tone] }]}>{label}</Text>
    </View>
  );
}

const useStyles = themedStyles(() => ({
  pill: { alignSelf: 'flex-start', borderWidth: 1, borderRadius: 12, paddingHorizontal: 10, paddingVertical: 2 },
  label: { fontSize: 12, lineHeight: 17, fontWeight: '700' },
}));
