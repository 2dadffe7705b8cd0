import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { BalancedText } from '#/platform/balancedText';
import { typography } from '#/ui/theme';
import { ChevronIcon } from '../icons';
import { themedStyles, useTheme } from '../ThemeProvider';
import { radius } from '../tokens';
import { Toggle } from '.';

// Settings of any kind are cards of rows.

/** Its rows are kept apart by hairlines. */
export function Card({ children }: { children: ReactNode }) {
  const styles = useStyles();
  return <View style={styles.card}>{children}</View>;
}

interface ListItemProps {
  label: string;
  sub?: string;
  /** Stands before the label. */
  icon?: ReactNode;
  value?: string;
  /** The value is as it should be. */
  isGood?: boolean;
  /** Stands at the end; without it, what can be pressed has an arrow. */
  right?: ReactNode;
  danger?: boolean;
  /** A tap does something here and leads to no other page: no arrow. */
  isAct?: boolean;
  onPress?: () => void;
}

export function ListItem({
  label,
  sub,
  icon,
  value,
  isGood = false,
  right,
  danger = false,
  isAct = false,
  onPress,
}: ListItemProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const content = (
    <>
      {icon}
      <View style={styles.words}>
        <Text style={[styles.label, danger && styles.danger]}>{label}</Text>
        {!!sub && <Text style={styles.sub}>{sub}</Text>}
      </View>
      {!!value && <Text style={[styles.value, isGood && styles.good]}>{value}</Text>}
      {right ?? (onPress && !isAct && <ChevronIcon color={theme.muted} size={14} />)}
    </>
  );
  if (!onPress) return <View style={styles.row}>{content}</View>;
  return (
    <Pressable role="button" onPress={onPress} style={({ pressed }) => [styles.row, pressed && styles.pressed]}>
      {content}
    </Pressable>
  );
}

interface SwitchRowProps {
  label: string;
  sub?: string;
  value: boolean;
  onChange: (value: boolean) => void;
  /** Asked for by holding the row. */
  onExplain?: () => void;
}

export function SwitchRow({ label, sub, value, onChange, onExplain }: SwitchRowProps) {
  const styles = useStyles();
  return (
    <Pressable accessible={false} tabIndex={-1} delayLongPress={350} onLongPress={onExplain} style={styles.row}>
      <View style={styles.words}>
        <Text style={styles.label}>{label}</Text>
        {!!sub && <Text style={styles.sub}>{sub}</Text>}
      </View>
      <Toggle label={label} value={value} onValueChange={onChange} />
    </Pressable>
  );
}

/** What a card means, below it. */
export function Note({ children }: { children: string }) {
  const styles = useStyles();
  return <BalancedText style={styles.note}>{children}</BalancedText>;
}

const useStyles = themedStyles((theme) => ({
  card: {
    gap: StyleSheet.hairlineWidth,
    marginHorizontal: 18,
    marginTop: 8,
    borderRadius: radius.card,
    backgroundColor: theme.border,
    overflow: 'hidden',
  },
  row: {
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 15,
    paddingVertical: 10,
    backgroundColor: theme.surface,
  },
  pressed: { opacity: 0.7 },
  words: { flex: 1, gap: 2 },
  label: { ...typography.body, lineHeight: 21, color: theme.text },
  danger: { fontWeight: '600', color: theme.danger },
  sub: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  value: { flexShrink: 1, ...typography.body, lineHeight: 22, textAlign: 'right', color: theme.muted },
  good: { color: theme.ok },
  note: { marginHorizontal: 18, marginTop: 12, ...typography.small, lineHeight: 20, color: theme.muted },
}));
