/*
 * Shows the messenger, a waiting sign or a page with a retry button, depending on how the hand-off
 * stands. While it is in front it also takes the back press and protects the window. A scan runs
 * as a promise: the messenger asks through the seams, the scanner is laid over it, and `endScan`
 * gives the answer back.
 */
import { useEffect, useRef, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { useMessagesTile } from '#/navigation';
import { isAppActive, onAppActive } from '#/platform/appState';
import { onBackPress } from '#/platform/backButton';
import { secureScreen } from '#/platform/native/secureScreen';
import { BackgroundField } from '#/ui/frame';
import { ErrorBoundary } from '#/ui/kit/ErrorBoundary';
import { Waiting } from '#/ui/parts/Waiting';
import { Covered } from '#/ui/reader';
import { colors, useTheme } from '#/ui/theme';
import { pressMessengerBack } from '../navigation/useMessengerBack';
import { MessagesTile } from '../root/MessagesTile';
import { QrScanner } from './QrScanner';
import { useHandoff } from './useHandoff';
import { useKeptAnswers } from './useKeptAnswers';
import { useSeams } from './useSeams';

/** Carries the messenger over the main stack. `isInFront`: no gate lies over it, and it is not hidden. */
export function MessagesHost({ isInFront }: { isInFront: boolean }) {
  const { theme } = useTheme();
  const t = useT();
  const { close } = useMessagesTile();
  const [isActive, setActive] = useState(isAppActive);
  useEffect(() => onAppActive(setActive), []);
  const { handoff, hasFailed, retry, newHandoff, onSignIn, giveUp } = useHandoff(isInFront && isActive, isActive);

  // Its pages protect the window when they gain focus, and keep that while the messenger is hidden.
  useEffect(() => {
    // Runs each time the messenger comes to the front. Leaving the front does not lift the
    // protection here.
    if (isInFront) secureScreen.setSecure?.(true);
  }, [isInFront]);

  // Taken here, too, while the messenger has no pages yet: the press must not reach the app below.
  useEffect(() => {
    // The handler exists only while the messenger is in front, so that a hidden messenger takes no
    // press from the app.
    if (!isInFront) return;
    return onBackPress(() => {
      // The messenger may first go back a step of its own; only when it has none does the press
      // close it. Either way `true` marks the press as used.
      if (!pressMessengerBack()) close();
      return true;
    });
  }, [isInFront]);

  // The resolver of the scan in progress, or null when nobody waits. A ref, as changing it needs
  // no new render.
  const waiting = useRef<((text: string | null) => void) | null>(null);
  const [isScanning, setScanning] = useState(false);
  // Can be called at any time: the resolver is cleared after its first use, so a later call
  // answers nobody. Null stands for a scan that ended without a code.
  const endScan = (text: string | null) => {
    waiting.current?.(text);
    waiting.current = null;
    setScanning(false);
  };
  // The promise stays open until the scanner reports, the user cancels or the messenger leaves the
  // front.
  const scanCode = () =>
    new Promise<string | null>((resolve) => {
      waiting.current = resolve;
      setScanning(true);
    });
  // A scan ends when the messenger is hidden or a gate comes: the camera would go on behind the lock.
  useEffect(() => {
    if (!isInFront) endScan(null);
  }, [isInFront]);

  // This and `useSeams` stand above the early returns, because React needs the same hooks in the
  // same order at each render.
  useKeptAnswers();
  // The three entries after the spread win over any of the same name from `useSeams`.
  const seams = { ...useSeams(isInFront && isActive, scanCode), newHandoff, onSignIn, onUnreadable: giveUp };

  // Asked before `handoff`, so a failure is shown even if a token is still held.
  if (hasFailed) {
    return (
      <View style={styles.middle}>
        <Text style={styles.text}>{t('messagesHost.could_not_open')}</Text>
        <Pressable role="button" onPress={retry} style={({ pressed }) => [styles.retry, pressed && styles.pressed]}>
          <Text style={styles.retryLabel}>{t('messagesHost.try_again')}</Text>
        </Pressable>
      </View>
    );
  }
  if (!handoff) {
    return (
      <View style={styles.middle}>
        <Waiting color={colors.accent} />
      </View>
    );
  }
  // The scanner comes after the messenger among the children and is therefore drawn over it. A
  // render error caught by the boundary ends in `giveUp`, just as `onUnreadable` does.
  return (
    <View style={[styles.fill, { backgroundColor: theme.background }]}>
      <BackgroundField />
      <Covered by={isScanning} style={styles.fill}>
        <ErrorBoundary onFailure={giveUp}>
          <MessagesTile handoffToken={handoff} seams={seams} />
        </ErrorBoundary>
      </Covered>
      {isScanning && <QrScanner onResult={endScan} onCancel={() => endScan(null)} />}
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  middle: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 18,
    padding: 24,
    backgroundColor: colors.background,
  },
  text: { fontSize: 14, lineHeight: 20, textAlign: 'center', color: colors.textMuted },
  retry: {
    minHeight: 48,
    justifyContent: 'center',
    paddingHorizontal: 22,
    paddingVertical: 11,
    borderRadius: 24,
    borderWidth: 1,
    borderColor: colors.accent,
  },
  retryLabel: { fontSize: 15, fontWeight: '600', color: colors.accent },
  pressed: { opacity: 0.7 },
});
