import { Text, TextInput, type TextInputProps, View } from 'react-native';
import { SaidText } from '#/ui/reader';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { unlearned } from './unlearned';
import { useFieldFocus } from './useFieldFocus';

interface Props extends TextInputProps {
  label?: string;
  error?: string;
}

export function AppTextInput({ label, error, style, ...rest }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const [hasFocus, listeners] = useFieldFocus(rest);
  return (
    <View style={styles.field}>
      {!!label && <Text style={styles.label}>{label}</Text>}
      <TextInput
        {...unlearned}
        aria-label={label}
        placeholderTextColor={theme.textMuted}
        {...rest}
        {...listeners}
        style={[styles.input, hasFocus && styles.focused, !!error && styles.wrong, style]}
      />
      {!!error && <SaidText style={styles.error}>{error}</SaidText>}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  field: { gap: spacing.xs },
  label: { ...typography.bodyBold, color: theme.textSecondary },
  input: {
    ...typography.body,
    // The border shows the focus.
    outlineStyle: 'solid',
    outlineWidth: 0,
    minHeight: 48,
    paddingHorizontal: spacing.md,
    color: theme.textPrimary,
    backgroundColor: theme.surface,
    borderRadius: radius.md,
    borderWidth: 1,
    borderColor: theme.border,
  },
  focused: { borderColor: theme.accent },
  wrong: { borderColor: theme.danger },
  error: { ...typography.caption, color: theme.dangerText },
}));
