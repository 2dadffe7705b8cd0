import Ionicons from '@expo/vector-icons/Ionicons';
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { accentTint, type IconName } from '#/ui/frame';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';

interface Props {
  icon: IconName;
  title: string;
  text?: string;
  /** What to do about it. */
  children?: ReactNode;
}

/** In the place of a list that holds nothing: says so, and what to do. Never for a list that could not be loaded. */
export function EmptyState({ icon, title, text, children }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View style={styles.box}>
      <View style={styles.badge} aria-hidden>
        <Ionicons name={icon} size={32} color={theme.accent} />
      </View>
      <Text style={styles.title}>{title}</Text>
      {text && <Text style={styles.text}>{text}</Text>}
      {children}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  box: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: 12, padding: spacing.lg },
  badge: {
    width: 72,
    height: 72,
    borderRadius: 36,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: spacing.xs,
    backgroundColor: accentTint(theme.accent),
  },
  title: { ...typography.h3, textAlign: 'center', color: theme.textPrimary },
  text: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
}));
