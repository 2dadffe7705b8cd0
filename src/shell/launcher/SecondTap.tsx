import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { createDoubleTap } from '#/ui/doubleTap';

/** Noted when the launcher opens a page. */
export const launcherTaps = createDoubleTap();

const UNTOUCHED_MS = 400;

/**
 * Many people tap icons twice. This lies for a moment over a page that the launcher has opened: the second tap would press
 * whatever has come under the finger.
 */
export function SecondTap() {
  const [isExpected, setExpected] = useState(launcherTaps.isSecond);
  useEffect(() => {
    const timer = setTimeout(setExpected, UNTOUCHED_MS, false);
    return () => clearTimeout(timer);
  }, []);
  return isExpected && <View aria-hidden style={StyleSheet.absoluteFill} />;
}
