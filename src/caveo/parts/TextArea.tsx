import { TextInput, type TextInputProps } from 'react-native';
import { themedStyles, useTheme } from '#/ui/theme';

/** A field for several lines. It grows with what is written. */
export function TextArea({ style, ...rest }: TextInputProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  return <TextInput multiline placeholderTextColor={theme.textMuted} {...rest} style={[styles.input, style]} />;
}

const useStyles = themedStyles((theme) => ({
  input: {
    minHeight: 124,
    padding: 14,
    fontSize: 16,
    lineHeight: 24,
    textAlignVertical: 'top',
    color: theme.textPrimary,
    backgroundColor: theme.surface,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: 10,
  },
}));
