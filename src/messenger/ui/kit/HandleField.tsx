import type { ReactNode } from 'react';
import { Text, TextInput, type TextInputProps, View } from 'react-native';
import { typography } from '#/ui/theme';
import { themedStyles, useTheme } from '../ThemeProvider';
import { radius } from '../tokens';

interface Props extends TextInputProps {
  label: string;
  /** Stands behind what is typed. */
  children?: ReactNode;
}

/** For typing a handle, behind its at sign. */
export function HandleField({ label, children, ...rest }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View style={styles.field}>
      <Text aria-hidden style={styles.at}>
        @
      </Text>
      <TextInput
        aria-label={label}
        placeholderTextColor={theme.muted}
        autoCapitalize="none"
        autoCorrect={false}
        spellCheck={false}
        {...rest}
        style={styles.input}
      />
      {children}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  field: {
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 14,
    borderRadius: radius.card,
    borderWidth: 1,
    borderColor: theme.border,
    backgroundColor: theme.surface,
  },
  at: { ...typography.h3, fontWeight: '400', color: theme.accent },
  // The field has a frame already.
  input: {
    outlineStyle: 'solid',
    outlineWidth: 0,
    flex: 1,
    minWidth: 0,
    paddingVertical: 12,
    ...typography.h3,
    fontWeight: '400',
    color: theme.text,
  },
}));
