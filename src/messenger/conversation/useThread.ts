import { useIsFocused } from '@react-navigation/native';
import { useContext, useEffect } from 'react';
import { TileContext } from '../host/tileSeams';
import { useBottomRoom, useFormRoom } from '../ui/kit';
import { useSecureScreen } from '../ui/useSecureScreen';

/**
 * What every open thread does: it tells the app that it is in front, and marks its messages read while a person can see
 * them. `count` changes with every message.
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
