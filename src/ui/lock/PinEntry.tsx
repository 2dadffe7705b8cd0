import { useEffect, useRef, useState } from 'react';
import { StyleSheet, TextInput, View } from 'react-native';
import { SaidText } from '#/ui/reader';
import { colors, spacing, typography } from '#/ui/theme';
import { PIN_LENGTH } from './rules';

const REFOCUS_MS = 150;

interface Props {
  /** What is asked for. */
  title: string;
  onSubmit: (pin: string) => void;
  error?: string;
}

/** Four dots over an invisible text field; the fourth digit submits. */
export function PinEntry({ title, onSubmit, error }: Props) {
  const [digits, setDigits] = useState('');
  const field = useRef<TextInput>(null);

  useEffect(() => {
    // A screen that is still coming up may not get the keyboard yet.
    const timer = setTimeout(() => field.current?.focus(), REFOCUS_MS);
    return () => clearTimeout(timer);
  }, []);

  const handleChange = (text: string) => {
    const typed = text.replace(/\D/g, '').slice(0, PIN_LENGTH);
    const isComplete = typed.length === PIN_LENGTH;
    setDigits(isComplete ? '' : typed);
    if (isComplete) onSubmit(typed);
  };

  return (
    <View style={styles.entry}>
      <View style={styles.dots} aria-hidden>
        {Array.from({ length: PIN_LENGTH }, (_, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the dots differ in nothing else.
          <View key={index} style={[styles.dot, index < digits.length && styles.filled]} />
        ))}
      </View>
      <SaidText style={styles.error}>{error}</SaidText>
      {/* It covers the dots, so that a tap on them brings the keyboard back. */}
      <TextInput
        ref={field}
        aria-label={title}
        value={digits}
        onChangeText={handleChange}
        maxLength={PIN_LENGTH}
        keyboardType="number-pad"
        secureTextEntry
        autoFocus
        autoComplete="off"
        importantForAutofill="no"
        caretHidden
        contextMenuHidden
        style={styles.field}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  entry: { alignSelf: 'stretch', alignItems: 'center', paddingTop: spacing.lg, gap: spacing.md },
  dots: { flexDirection: 'row', gap: spacing.lg },
  dot: { width: 18, height: 18, borderRadius: 9, borderWidth: 2, borderColor: colors.textMuted },
  filled: { borderColor: colors.accent, backgroundColor: colors.accent },
  error: { minHeight: 22, ...typography.body, lineHeight: 22, color: colors.warn, textAlign: 'center' },
  // Without any opacity the field would not exist for a screen reader.
  field: { ...StyleSheet.absoluteFill, opacity: 0.01 },
});
