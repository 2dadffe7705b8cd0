import Ionicons from '@expo/vector-icons/Ionicons';
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { radius, themedStyles, typography, useTheme } from '#/ui/theme';

interface Props {
  /** null where nothing is known any longer. */
  verdict: 'flagged' | 'clear' | null;
  /** How many reports there are. */
  count: number;
  /** Whom the verdict is on. It is never cut: half a number would fit another one as well. */
  children: ReactNode;
}

/** A line of a list that ends in a verdict. Where both are too long for one line, the verdict stands below. */
export function VerdictLine({ verdict, count, children }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const isFlagged = verdict === 'flagged';
  return (
    <View style={styles.line}>
      <View style={styles.subject}>{children}</View>
      {verdict && (
        <View style={[styles.pill, isFlagged ? styles.flagged : styles.clear]}>
          <Ionicons
            name={isFlagged ? 'warning' : 'checkmark'}
            size={13}
            color={isFlagged ? theme.dangerInk : theme.success}
          />
          <Text style={[styles.words, isFlagged && styles.flaggedWords]}>
            {isFlagged ? t('search.report_count', { count }) : t('search.clear')}
          </Text>
        </View>
      )}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  line: {
    minHeight: 56,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: 12,
    rowGap: 6,
    paddingVertical: 10,
    borderBottomWidth: 1,
    borderColor: theme.border,
  },
  // It must not shrink: a phone never wraps a row for the only child that both grows and shrinks.
  subject: { flexGrow: 1, maxWidth: '100%' },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderWidth: 1,
    borderRadius: radius.pill,
  },
  flagged: { backgroundColor: theme.danger, borderColor: theme.danger },
  clear: { backgroundColor: theme.successBg, borderColor: theme.successBorder },
  words: { flexShrink: 1, ...typography.caption, lineHeight: 18, fontWeight: '700', color: theme.success },
  flaggedWords: { color: theme.dangerInk },
}));
