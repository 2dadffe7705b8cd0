import type { ReactNode } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { watchTouches } from '#/platform/touch';
import { footerBarTop } from '#/ui/frame/tabBarMetrics';
import { colors, radius, spacing, typography } from '#/ui/theme';
import type { AlertButton } from './alerts';
import { touchesForBar } from './coveredBar';
import { RisingView } from './entrance';

interface Props {
  title?: string;
  message?: string;
  /** What stands under the message. */
  children?: ReactNode;
  buttons: readonly AlertButton[];
  onPress: (button: AlertButton) => void;
  /** The dimmed surroundings were tapped. */
  onDismiss: () => void;
}

const labelStyles: Record<string, object> = {
  destructive: { color: colors.dangerText },
  cancel: { color: colors.textMuted, fontWeight: '500' },
};

/** A card over the dimmed app, in night colours whatever the mode. Two buttons stand side by side, others in a column. */
export function ModalCard({ title, message, children, buttons, onPress, onDismiss }: Props) {
  const isPair = buttons.length === 2;
  const { height } = useWindowDimensions();
  const barTop = height - footerBarTop(useSafeAreaInsets().bottom);
  return (
    <View style={styles.window}>
      <View {...watchTouches(touchesForBar((y) => y >= barTop))} style={StyleSheet.absoluteFill}>
        <Pressable style={StyleSheet.absoluteFill} onPress={onDismiss} accessible={false} tabIndex={-1} aria-hidden />
      </View>
      <RisingView
        distance={12}
        role="alertdialog"
        aria-label={[title, message].filter(Boolean).join('. ')}
        style={styles.card}
      >
        <ScrollView style={styles.words} contentContainerStyle={styles.wordsContent}>
          {!!title && (
            <Text style={styles.title} maxFontSizeMultiplier={1.6}>
              {title}
            </Text>
          )}
          {!!message && <Text style={styles.message}>{message}</Text>}
          {children}
        </ScrollView>
        <View style={[styles.buttons, isPair && styles.sideBySide]}>
          {buttons.map((button, index) => (
            <Pressable
              // biome-ignore lint/suspicious/noArrayIndexKey: the buttons of one card never change.
              key={index}
              role="button"
              onPress={() => onPress(button)}
              style={({ pressed }) => [styles.button, isPair && styles.half, pressed && styles.pressed]}
            >
              <Text style={[styles.label, labelStyles[button.style ?? 'default']]}>{button.text || 'OK'}</Text>
            </Pressable>
          ))}
        </View>
      </RisingView>
    </View>
  );
}

const styles = StyleSheet.create({
  window: { flex: 1, justifyContent: 'center', alignItems: 'center', padding: 28, backgroundColor: 'rgba(0,0,0,0.6)' },
  card: {
    width: '100%',
    maxWidth: 360,
    maxHeight: '100%',
    paddingTop: spacing.lg,
    borderRadius: radius.lg,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
    overflow: 'hidden',
  },
  words: { flexGrow: 0 },
  wordsContent: { gap: spacing.sm, paddingHorizontal: spacing.lg, paddingBottom: spacing.lg },
  title: { ...typography.h3, color: colors.textPrimary, textAlign: 'center' },
  message: { ...typography.body, lineHeight: 22, color: colors.textMuted, textAlign: 'center' },
  buttons: { borderTopWidth: StyleSheet.hairlineWidth, borderColor: colors.border },
  sideBySide: { flexDirection: 'row' },
  button: { minHeight: 52, justifyContent: 'center', padding: spacing.sm },
  half: { flex: 1 },
  pressed: { backgroundColor: colors.border },
  label: { ...typography.button, color: colors.accent, textAlign: 'center' },
});
