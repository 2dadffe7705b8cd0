import { ActivityIndicator, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';

/** Stands above the bar from the completed hold until the alarm's own page opens: on a bad line that takes a while. */
export function RaisingNote({ bottom }: { bottom: number }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  return (
    <View style={[styles.note, { bottom: bottom + spacing.sm }]} role="alert">
      <ActivityIndicator color={theme.dangerInk} />
      <Text style={styles.text}>{t('countdown.hint')}</Text>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  note: {
    position: 'absolute',
    alignSelf: 'center',
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: 48,
    paddingHorizontal: spacing.lg,
    borderRadius: radius.pill,
    backgroundColor: theme.danger,
  },
  text: { ...typography.bodyBold, color: theme.dangerInk },
}));
