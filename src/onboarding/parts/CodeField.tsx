/*
 * Wraps `FormField` for entering a one-time code, with a number pad and autofill; a pasted "123
 * 456" reaches `onChange` as "123456".
 */
import { StyleSheet } from 'react-native';
import { typography } from '#/ui/theme';
import { FormField } from './FormField';

interface Props {
  label: string;
  value: string;
  /**
   * `FormField` focuses the input whenever this changes to another object, so a repeated fault
   * needs a new object to bring the user back.
   */
  fault: object | null;
  onChange(code: string): void;
  onSubmit(): void;
}

/** Takes the code of a message; blanks that were copied along are dropped. */
export function CodeField({ label, value, fault, onChange, onSubmit }: Props) {
  return (
    <FormField
      label={label}
      icon="keypad-outline"
      placeholder="123456"
      keyboardType="number-pad"
      autoComplete="one-time-code"
      autoFocus
      value={value}
      fault={fault}
      onChangeText={(text) => onChange(text.replace(/\s/g, ''))}
      onSubmitEditing={onSubmit}
      style={styles.code}
    />
  );
}

const styles = StyleSheet.create({
  code: { ...typography.h3, fontWeight: '400', letterSpacing: 4, fontVariant: ['tabular-nums'] },
});
