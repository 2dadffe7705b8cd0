import { type ReactNode, type RefObject, useEffect, useRef } from 'react';
import { Text, type TextInput, View } from 'react-native';
import { FieldLabel, IconField, PasswordField } from '#/ui/kit';
import type { IconFieldProps } from '#/ui/kit/IconField';
import { themedStyles, typography } from '#/ui/theme';

interface Props extends Omit<IconFieldProps, 'ref'> {
  label: string;
  labelSuffix?: string;
  isPassword?: boolean;
  /** What is wrong with it: each new fault leads the user back here. */
  fault?: object | null;
  hint?: ReactNode;
  input?: RefObject<TextInput | null>;
  /** The field that the keyboard's own key leads to. */
  next?: RefObject<TextInput | null>;
}

/** One question: its label, the field and a hint. */
export function FormField({ label, labelSuffix, isPassword, fault, hint, input, next, ...rest }: Props) {
  const styles = useStyles();
  const own = useRef<TextInput>(null);
  const field = input ?? own;
  const Kind = isPassword ? PasswordField : IconField;

  useEffect(() => {
    if (fault) field.current?.focus();
  }, [fault, field]);

  return (
    <View style={styles.question}>
      <FieldLabel suffix={labelSuffix}>{label}</FieldLabel>
      <Kind
        ref={field}
        aria-label={label}
        isWrong={!!fault}
        {...(next && { returnKeyType: 'next', submitBehavior: 'submit', onSubmitEditing: () => next.current?.focus() })}
        {...rest}
      />
      {hint}
    </View>
  );
}

/** Asks for an e-mail address, with the keyboard and the habits that one needs. */
export const EmailField = (props: Omit<Props, 'icon'>) => (
  <FormField
    icon="mail-outline"
    placeholder="name@example.com"
    autoCapitalize="none"
    autoCorrect={false}
    autoComplete="email"
    keyboardType="email-address"
    {...props}
  />
);

/** A line under a field. */
export function Hint({ children, color }: { children: string; color?: string }) {
  const styles = useStyles();
  return <Text style={[styles.hint, !!color && { color }]}>{children}</Text>;
}

const useStyles = themedStyles((theme) => ({
  question: { gap: 6 },
  hint: { ...typography.caption, lineHeight: 17, color: theme.textSecondary },
}));
