import { useIsFocused } from '@react-navigation/native';
import { useContext } from 'react';
import { useChat } from '../../chat/useChat';
import { TileContext } from '../../seams/tileSeams';

/** False while a lock, another page or a call lies over this page, or the app is in the background. */
export function useIsInFront(): boolean {
  const { visible = true } = useContext(TileContext);
  const isFocused = useIsFocused();
  const isCalling = useChat(
    ({ callState, groupCallState }) =>
      callState.phase !== 'idle' || groupCallState.phase === 'ringing' || groupCallState.phase === 'connected',
  );
  return visible && isFocused && !isCalling;
}
