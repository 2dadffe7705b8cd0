import { useSyncExternalStore } from 'react';
import { useWindowDimensions } from 'react-native';
import { callLine } from '#/navigation';

const CALL_LINE_HEIGHT = 48;

/** The height that a page has, measured in letters of the usual size. */
export function useRoom(): number {
  const { height, fontScale } = useWindowDimensions();
  const hasCall = useSyncExternalStore(callLine.subscribe, callLine.get) !== null;
  return (height - (hasCall ? CALL_LINE_HEIGHT : 0)) / fontScale;
}
