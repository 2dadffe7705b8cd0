import { Text, TextInput, type TextInputProps, View } from 'react-native';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { unlearned } from './unlearned';

interface Props extends TextInputProps {
  label?: string;
  error?: string;
}

export function AppTextInput({ label, error, style, ...rest }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View style={styles.field}>
      {!!label && <Text style={styles.label}>{label}</Text>}
      <TextInput
        {...unlearned}
        aria-label={label}
        placeholderTextColor={theme.textMuted}
        {...rest}
        style={[styles.input, !!error && styles.wrong, style]}
      />
      {!!error && (
        <Text role="alert" style={styles.error}>
          {error}
        </Text>
      )}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  field: { gap: spacing.xs },
  label: { ...typography.bodyBold, color: theme.textSecondary },
  input: {
    ...typography.body,
    minHeight: 48,
    paddingHorizontal: spacing.md,
    color: theme.textPrimary,
    backgroundColor: theme.surface,
    borderRadius: radius.md,
    borderWidth: 1,
    borderColor: theme.border,
  },
  wrong: { borderColor: theme.danger },
  error: { ...typography.caption, color: theme.danger },
}));
