/*
 * Sets a small heading and an optional hint above whatever children it is given, with an even gap
 * between them.
 */
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { themedStyles, typography } from '#/ui/theme';

interface Props {
  title: string;
  /** A line under the title. */
  hint?: string;
  /**
   * Recolours the title alone; the hint and the children keep their own look.
   */
  isDanger?: boolean;
  children: ReactNode;
}

/** A part of a settings page under its small title. */
export function Section({ title, hint, isDanger = false, children }: Props) {
  const styles = useStyles();
  // The danger style comes after the title style, because the later entry wins where both set a
  // colour.
  return (
    <View style={styles.section}>
      <Text role="heading" aria-level={2} style={[styles.title, isDanger && styles.danger]}>
        {title}
      </Text>
      {hint && <Text style={styles.hint}>{hint}</Text>}
      {children}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  section: { gap: 8 },
  title: {
    ...typography.caption,
    fontWeight: '600',
    letterSpacing: 1,
    textTransform: 'uppercase',
    color: theme.textSecondary,
  },
  danger: { color: theme.dangerText },
  hint: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
}));
