import type { ReactNode } from 'react';
import { Text } from 'react-native';
import { themedStyles, typography } from '#/ui/theme';

/** What kind of shout something belongs to. */
export function TypeTag({ quiet = false, children }: { quiet?: boolean; children: ReactNode }) {
  const styles = useStyles();
  return <Text style={[styles.tag, quiet && styles.quiet]}>{children}</Text>;
}

const useStyles = themedStyles((theme) => ({
  tag: {
    flexShrink: 1,
    marginRight: 'auto',
    ...typography.caption,
    lineHeight: 18,
    fontWeight: '700',
    letterSpacing: 0.6,
    textTransform: 'uppercase',
    color: theme.accent,
  },
  quiet: { color: theme.textSecondary },
}));
