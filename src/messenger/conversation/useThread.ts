import { useIsFocused } from '@react-navigation/native';
import { useContext, useEffect } from 'react';
import { TileContext } from '../seams/tileSeams';
import { useBottomRoom, useFormRoom } from '../ui/kit';
import { useSecureScreen } from '../ui/useSecureScreen';

/**
 * Reports the open thread to the app, and marks its messages read while the page is visible. `count` changes with every
 * message.
 */
export function useThread(thread: string, count: number, markRead: (thread: string) => void) {
  const { visible = false, onThreadPresence } = useContext(TileContext);
  const isFocused = useIsFocused();
  const isSeen = visible && isFocused;
  useSecureScreen();

  useEffect(() => {
    if (isSeen && thread) markRead(thread);
  }, [isSeen, thread, count]);

  useEffect(() => {
    if (!isFocused || !thread) return;
    return () => onThreadPresence?.(null, false);
  }, [isFocused, thread]);
  useEffect(() => {
    if (isFocused && thread) onThreadPresence?.(thread, visible);
  }, [isFocused, thread, visible]);

  return {
    /** Where sheets rest. */
    bottomInset: useBottomRoom(),
    /** Kept free below the composer. */
    spacer: useFormRoom(),
  };
}
