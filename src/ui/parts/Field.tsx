import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { FieldLabel } from '#/ui/kit/FieldLabel';
import { SaidText } from '#/ui/reader';
import { spacing, themedStyles, typography } from '#/ui/theme';

interface Props {
  label: string;
  required?: boolean;
  /** What it takes, under the label. */
  hint?: string;
  /** What is wrong with it, under the field. */
  error?: string | null;
  children: ReactNode;
}

/** One question of a form: its label, what answers it, and what is wrong with the answer. */
export function Field({ label, required = false, hint, error, children }: Props) {
  const styles = useStyles();
  return (
    <View style={styles.field}>
      <FieldLabel suffix={required ? '*' : undefined}>{label}</FieldLabel>
      {hint && <Text style={styles.hint}>{hint}</Text>}
      {children}
      {error && <SaidText style={styles.error}>{error}</SaidText>}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  field: { gap: spacing.sm },
  hint: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  error: { ...typography.small, lineHeight: 19, color: theme.dangerText },
}));
