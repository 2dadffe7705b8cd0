import Ionicons from '@expo/vector-icons/Ionicons';
import type { ReactNode, Ref } from 'react';
import { type StyleProp, TextInput, type TextInputProps, View, type ViewStyle } from 'react-native';
import type { IconName } from '#/ui/frame';
import { radius, themedStyles, useTheme } from '#/ui/theme';
import { unlearned } from './unlearned';
import { useFieldFocus } from './useFieldFocus';

export interface IconFieldProps extends TextInputProps {
  icon: IconName;
  highlight?: boolean;
  /** Marks the field as wrongly filled in. */
  isWrong?: boolean;
  wrapperStyle?: StyleProp<ViewStyle>;
  ref?: Ref<TextInput>;
}

/** A text field with an icon in front; `children` come after the input. */
export function IconField({
  icon,
  highlight = false,
  isWrong = false,
  wrapperStyle,
  style,
  children,
  ...rest
}: IconFieldProps & { children?: ReactNode }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const [hasFocus, listeners] = useFieldFocus(rest);
  return (
    <View style={[styles.frame, (highlight || hasFocus) && styles.highlight, isWrong && styles.wrong, wrapperStyle]}>
      <Ionicons name={icon} size={16} color={highlight ? theme.accent : theme.textMuted} />
      <TextInput
        {...unlearned}
        aria-label={rest.placeholder}
        placeholderTextColor={theme.textMuted}
        {...rest}
        {...listeners}
        style={[styles.input, style]}
      />
      {children}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  frame: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 48,
    paddingHorizontal: 14,
    backgroundColor: theme.surface,
    borderRadius: radius.field,
    borderWidth: 1,
    borderColor: theme.border,
  },
  highlight: { borderColor: theme.accent },
  wrong: { borderColor: theme.danger },
  // The frame shows the focus.
  input: {
    outlineStyle: 'solid',
    outlineWidth: 0,
    flex: 1,
    minWidth: 0,
    alignSelf: 'stretch',
    paddingVertical: 10,
    fontSize: 14,
    color: theme.textPrimary,
  },
}));
