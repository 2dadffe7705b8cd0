import { useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { deafSecond } from '#/navigation';
import { floatingBarClearance } from '#/ui/frame';

/** Lies over what has just come by itself and takes the touches that were meant for what stood there before. */
export function DeafSecond({ hasRaisingFoot }: { hasRaisingFoot: boolean }) {
  const { bottom } = useSafeAreaInsets();
  const isDeaf = useSyncExternalStore(deafSecond.subscribe, deafSecond.get);
  if (!isDeaf) return null;
  return (
    <View aria-hidden style={[StyleSheet.absoluteFill, hasRaisingFoot && { bottom: floatingBarClearance(bottom) }]} />
  );
}
