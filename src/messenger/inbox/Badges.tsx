import { useContext, useEffect } from 'react';
import { useAuth } from '../chat/AuthProvider';
import { useChat } from '../chat/useChat';
import { TileContext } from '../seams/tileSeams';
import { badgeCounts } from './inboxLists';

/** Reports both counts of the app's badges, also while no page of the messenger has been opened. */
export function Badges() {
  const { visible = false, onBadgeCounts } = useContext(TileContext);
  const { status } = useAuth();
  const messages = useChat((chat) => badgeCounts(chat).messages);
  const shoutAnswers = useChat((chat) => badgeCounts(chat).shoutAnswers);
  // While another phone holds the account, nothing arrives here.
  const isCounted = visible || status === 'online';
  useEffect(() => {
    if (isCounted) onBadgeCounts?.(messages, shoutAnswers);
    // Also with each new connection: the host then stops adding the notifications of messages that have arrived.
  }, [isCounted, status, messages, shoutAnswers]);
  return null;
}
