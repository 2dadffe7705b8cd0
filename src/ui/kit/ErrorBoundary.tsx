import Ionicons from '@expo/vector-icons/Ionicons';
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { Pressable, StatusBar, StyleSheet, Text, View } from 'react-native';
import { errorReporting } from '#/platform/errorReporting';
import { hideSplash } from '#/platform/splash';
import { SUPPORT_EMAIL } from '#/ui/links';
import { colors, radius, spacing, typography } from '#/ui/theme';

/**
 * Shown in place of the whole app when rendering it has failed. Theme and language cannot be used here: their providers
 * are gone, too.
 */
export class ErrorBoundary extends Component<{ children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: Error, { componentStack }: ErrorInfo) {
    // After a failure at the very start the platform's own splash would stay up for ever.
    hideSplash();
    console.error('Uncaught error in app tree:', error, componentStack);
    errorReporting.exception(error, { contexts: { react: { componentStack } } });
  }

  override render() {
    if (!this.state.hasFailed) return this.props.children;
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
        <Pressable
          role="button"
          onPress={() => this.setState({ hasFailed: false })}
          style={({ pressed }) => [styles.button, pressed && styles.pressed]}
        >
          <Text style={styles.buttonLabel}>Try again</Text>
        </Pressable>
      </View>
    );
  }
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
