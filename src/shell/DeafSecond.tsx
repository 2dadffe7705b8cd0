import { useEffect, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { afterTouches, deafSecond } from '#/navigation';
import { onTopmostBackPress } from '#/platform/backButton';
import { touchClock } from '#/platform/touchTime';
import { floatingBarClearance } from '#/ui/frame';

const DEAF_MS = 1000;

/**
 * Lies over what has just come by itself and takes the touches that were meant for what stood there before, and the presses
 * of the back button.
 */
export function DeafSecond({ hasRaisingFoot }: { hasRaisingFoot: boolean }) {
  const { bottom } = useSafeAreaInsets();
  const turn = useSyncExternalStore(deafSecond.subscribe, deafSecond.get);
  useEffect(() => {
    if (!turn) return;
    const letBackPass = onTopmostBackPress(() => true);
    let stop = () => {};
    // The second begins when the page can be seen: drawing it may take long.
    const frame = requestAnimationFrame(() => {
      stop = afterTouches(touchClock(), DEAF_MS, deafSecond.end);
    });
    return () => {
      cancelAnimationFrame(frame);
      stop();
      letBackPass();
    };
  }, [turn]);
  if (!turn) return null;
  return (
    <View
      testID="deaf-second"
      aria-hidden
      style={[StyleSheet.absoluteFill, hasRaisingFoot && { bottom: floatingBarClearance(bottom) }]}
    />
  );
}
