import { ActivityIndicator, View } from 'react-native';
import { useT } from '#/i18n';
import { FOOTER_GAP } from '#/ui/frame';
import { SaidText } from '#/ui/reader';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';

/** Stands above the bar from the completed hold until the alarm's own page opens: on a bad line that takes a while. */
export function RaisingNote({ barTop, sideGap }: { barTop: number; sideGap: number }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  return (
    <View style={[styles.note, { bottom: barTop + FOOTER_GAP, left: sideGap, right: sideGap }]}>
      <ActivityIndicator aria-hidden color={theme.dangerInk} />
      <SaidText style={styles.text}>{t('countdown.hint')}</SaidText>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  note: {
    position: 'absolute',
    // Above the update banner, which may lie in the same place.
    zIndex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.sm,
    minHeight: 56,
    padding: spacing.sm,
    borderRadius: radius.pill,
    backgroundColor: theme.danger,
  },
  text: { ...typography.bodyBold, color: theme.dangerInk },
}));
