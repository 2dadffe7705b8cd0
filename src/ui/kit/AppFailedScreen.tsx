import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, StatusBar, StyleSheet, Text, View } from 'react-native';
import { SUPPORT_EMAIL } from '#/ui/links';
import { colors, radius, spacing, typography } from '#/ui/theme';

/** In place of the whole app, or of one page. Theme and language cannot be used here: their providers may be gone, too. */
export function AppFailedScreen({ onRetry }: { onRetry: () => void }) {
  return (
    <View style={styles.screen}>
      <StatusBar barStyle="light-content" />
      <Ionicons name="warning-outline" size={40} color={colors.warning} />
      <Text role="heading" style={styles.title}>
        Something went wrong
      </Text>
      <Text style={styles.message}>
        Sorry about that. Try again, and if it keeps happening, contact {SUPPORT_EMAIL}.
      </Text>
      <Pressable role="button" onPress={onRetry} style={({ pressed }) => [styles.button, pressed && styles.pressed]}>
        <Text style={styles.buttonLabel}>Try again</Text>
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.md,
    padding: spacing.lg,
    backgroundColor: colors.background,
  },
  title: { ...typography.h2, color: colors.textPrimary, textAlign: 'center' },
  message: { ...typography.body, lineHeight: 23, maxWidth: 320, color: colors.textMuted, textAlign: 'center' },
  button: {
    minWidth: 200,
    minHeight: 54,
    alignItems: 'center',
    justifyContent: 'center',
    marginTop: spacing.md,
    paddingHorizontal: spacing.lg,
    borderRadius: radius.md,
    backgroundColor: colors.accent,
  },
  pressed: { opacity: 0.8 },
  buttonLabel: { ...typography.button, color: colors.white },
});
