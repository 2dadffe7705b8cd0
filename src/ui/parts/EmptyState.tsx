import Ionicons from '@expo/vector-icons/Ionicons';
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { BalancedText } from '#/platform/balancedText';
import { accentTint, type IconName } from '#/ui/frame';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';

interface Props {
  icon: IconName;
  title: string;
  text?: string;
  /** What to do about it. */
  children?: ReactNode;
}

/** In the place of a list that holds nothing: says so, and what to do. `LoadFailure` is for one that did not load. */
export function EmptyState({ icon, title, text, children }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <StateOfPage icon={icon} color={theme.accent}>
      <BalancedText style={styles.title}>{title}</BalancedText>
      {text && <BalancedText style={styles.text}>{text}</BalancedText>}
      {children}
    </StateOfPage>
  );
}

interface StateProps {
  icon: IconName;
  color: string;
  children: ReactNode;
}

/** A sign over a few words, in the middle of the free room. */
export function StateOfPage({ icon, color, children }: StateProps) {
  const styles = useStyles();
  return (
    <View style={styles.box}>
      <View style={[styles.badge, { backgroundColor: accentTint(color) }]} aria-hidden>
        <Ionicons name={icon} size={32} color={color} />
      </View>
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
  },
  title: { ...typography.h3, textAlign: 'center', color: theme.textPrimary },
  text: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
}));
