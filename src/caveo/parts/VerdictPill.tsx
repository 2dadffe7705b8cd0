import { Text } from 'react-native';
import { useT } from '#/i18n';
import { radius, themedStyles } from '#/ui/theme';

/** What is known of one number, in two words. */
export function VerdictPill({ isFlagged, count }: { isFlagged: boolean; count: number }) {
  const styles = useStyles();
  const t = useT();
  return (
    <Text style={[styles.pill, isFlagged ? styles.flagged : styles.clear]}>
      {isFlagged ? t('search.report_count', { count }) : t('search.clear')}
    </Text>
  );
}

const useStyles = themedStyles((theme) => ({
  pill: {
    flexShrink: 0,
    maxWidth: '50%',
    paddingHorizontal: 10,
    paddingVertical: 5,
    fontSize: 12,
    fontWeight: '700',
    textAlign: 'center',
    borderWidth: 1,
    borderRadius: radius.pill,
    overflow: 'hidden',
  },
  flagged: { color: theme.white, backgroundColor: theme.danger, borderColor: theme.danger },
  clear: { color: theme.success, backgroundColor: theme.successBg, borderColor: theme.successBorder },
}));
