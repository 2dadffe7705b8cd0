/*
 * Draws one string as small, centred text in the secondary colour, with a line height set after
 * the shared typography so that it wins.
 */
import { Text } from 'react-native';
import { themedStyles, typography } from '#/ui/theme';

/** A reassurance beside what is asked. */
export function SmallText({ children }: { children: string }) {
  const styles = useStyles();
  return <Text style={styles.text}>{children}</Text>;
}

const useStyles = themedStyles((theme) => ({
  text: { ...typography.small, lineHeight: 19, textAlign: 'center', color: theme.textSecondary },
}));
