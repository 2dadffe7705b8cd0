import type { Ref } from 'react';
import { TextInput, type TextInputProps } from 'react-native';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { useFieldFocus } from '../kit/useFieldFocus';

interface Props extends TextInputProps {
  ref?: Ref<TextInput>;
  /** Marks the field as wrongly filled in. */
  isWrong?: boolean;
}

/** A field for several lines. It grows with what is written. */
export function TextArea({ style, isWrong = false, ...rest }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const [hasFocus, listeners] = useFieldFocus(rest);
  return (
    <TextInput
      multiline
      placeholderTextColor={theme.textMuted}
      {...rest}
      {...listeners}
      style={[styles.input, style, hasFocus && styles.focused, isWrong && styles.wrong]}
    />
  );
}

const useStyles = themedStyles((theme) => ({
  input: {
    // The border shows the focus.
    outlineStyle: 'solid',
    outlineWidth: 0,
    minHeight: 124,
    paddingVertical: 14,
    paddingHorizontal: spacing.md,
    ...typography.body,
    lineHeight: 22,
    textAlignVertical: 'top',
    color: theme.textPrimary,
    backgroundColor: theme.surface,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.field,
  },
  focused: { borderColor: theme.accent },
  wrong: { borderColor: theme.danger },
}));
