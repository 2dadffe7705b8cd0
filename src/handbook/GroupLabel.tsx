/*
 * Draws a group's title as a level 2 heading, so that a screen reader can jump from group to
 * group, in the theme's secondary text colour.
 */
import { Text } from 'react-native';
import { themedStyles } from '#/ui/theme';

/** The small letter-spaced line above a group. */
export function GroupLabel({ text }: { text: string }) {
  const styles = useStyles();
  return (
    <Text role="heading" aria-level={2} style={styles.label}>
      {text}
    </Text>
  );
}

const useStyles = themedStyles((theme) => ({
  label: {
    paddingTop: 12,
    paddingBottom: 8,
    fontSize: 11,
    lineHeight: 16,
    fontWeight: '600',
    letterSpacing: 1.6,
    color: theme.textSecondary,
  },
}));
