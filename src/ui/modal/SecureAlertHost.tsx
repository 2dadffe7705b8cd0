import { useSyncExternalStore } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { colors, radius, spacing, typography } from '#/ui/theme';
import { type AlertButton, alertQueue, type SecureAlertRequest } from './alerts';
import { SecureModal } from './layers';

const labelStyles: Record<string, object> = {
  destructive: { color: colors.danger },
  cancel: { color: colors.textMuted, fontWeight: '500' },
};

/** Shows the oldest queued alert, in night colours whatever the mode. */
export function SecureAlertHost() {
  const [alert] = useSyncExternalStore(alertQueue.subscribe, alertQueue.get);

  const dismiss = () => {
    if (!alert?.cancelable) return;
    alertQueue.remove(alert.id);
    alert.onDismiss?.();
  };
  return (
    <SecureModal visible={alert !== undefined} onRequestClose={dismiss} isAlert>
      {alert && <AlertCard key={alert.id} alert={alert} onDismiss={dismiss} />}
    </SecureModal>
  );
}

function AlertCard({ alert, onDismiss }: { alert: SecureAlertRequest; onDismiss: () => void }) {
  const press = (button: AlertButton) => {
    alertQueue.remove(alert.id);
    button.onPress?.();
  };
  return (
    <View style={styles.window}>
      <Pressable style={StyleSheet.absoluteFill} onPress={onDismiss} accessible={false} tabIndex={-1} aria-hidden />
      <View role="alertdialog" aria-label={alert.title || alert.message} style={styles.card}>
        <ScrollView style={styles.words} contentContainerStyle={styles.wordsContent}>
          {!!alert.title && <Text style={styles.title}>{alert.title}</Text>}
          {!!alert.message && <Text style={styles.message}>{alert.message}</Text>}
        </ScrollView>
        <View style={[styles.buttons, alert.buttons.length === 2 && styles.sideBySide]}>
          {alert.buttons.map((button, index) => (
            <Pressable
              // biome-ignore lint/suspicious/noArrayIndexKey: the buttons of one alert never change.
              key={index}
              role="button"
              onPress={() => press(button)}
              style={({ pressed }) => [
                styles.button,
                alert.buttons.length === 2 && styles.half,
                pressed && styles.pressed,
              ]}
            >
              <Text style={[styles.label, labelStyles[button.style ?? 'default']]}>{button.text || 'OK'}</Text>
            </Pressable>
          ))}
        </View>
      </View>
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
