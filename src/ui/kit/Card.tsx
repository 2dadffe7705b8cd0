import { View, type ViewProps } from 'react-native';
import { radius, spacing, themedStyles } from '#/ui/theme';

export function Card({ style, ...rest }: ViewProps) {
  const styles = useStyles();
  return <View {...rest} style={[styles.card, style]} />;
}

const useStyles = themedStyles((theme) => ({
  card: {
    padding: spacing.md,
    backgroundColor: theme.surface,
    borderRadius: radius.lg,
    borderWidth: 1,
    borderColor: theme.border,
  },
}));
