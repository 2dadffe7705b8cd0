/*
 * Draws one sign in a round, bordered badge above a page's words. It is hidden from screen
 * readers, so the page's own text has to carry the meaning.
 */
import { Text, View } from 'react-native';
import { themedStyles, useTheme } from '#/ui/theme';

interface Props {
  tone: 'warning' | 'danger';
  sign: string;
}

/** The round sign above a page that says how things stand. */
export function StatusBadge({ tone, sign }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  // The tone doubles as a key of the theme, so a new tone needs a colour of that name.
  const color = theme[tone];
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants" style={[styles.badge, { borderColor: color }]}>
      <Text style={[styles.sign, { color }]}>{sign}</Text>
    </View>
  );
}

/**
 * The radius of 44 is half of the 88 sides, which makes the square a circle; change them together.
 */
const useStyles = themedStyles((theme) => ({
  badge: {
    width: 88,
    height: 88,
    borderRadius: 44,
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    backgroundColor: theme.surface,
  },
  sign: { fontSize: 36, lineHeight: 44, fontWeight: '700' },
}));
