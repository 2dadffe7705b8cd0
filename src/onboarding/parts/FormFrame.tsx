import type { ReactNode } from 'react';
import { KeyboardAvoidingView, ScrollView, StyleSheet, View } from 'react-native';
import { ScreenContainer } from '#/ui/frame';
import { ErrorBanner } from '#/ui/kit';
import { spacing } from '#/ui/theme';
import { Entrance } from './Entrance';

interface Props {
  /** The human verification, which is drawn but never seen. */
  host: ReactNode;
  /** Which page stands in the frame: each begins at its top. */
  page: string;
  message?: string | null;
  children: ReactNode;
}

/** The frame of all sign-in and sign-up pages: shrinks for the keyboard, and shows errors above the scrolling content. */
export function FormFrame({ host, page, message, children }: Props) {
  return (
    <ScreenContainer edges={['top', 'bottom']}>
      {host}
      <KeyboardAvoidingView behavior="padding" style={styles.fill}>
        {!!message && (
          <View style={styles.message}>
            <ErrorBanner message={message} />
          </View>
        )}
        <ScrollView
          key={page}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          contentContainerStyle={styles.content}
        >
          <Entrance>{children}</Entrance>
        </ScrollView>
      </KeyboardAvoidingView>
    </ScreenContainer>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  content: { flexGrow: 1, paddingBottom: spacing.md },
  message: { paddingTop: spacing.sm },
});
