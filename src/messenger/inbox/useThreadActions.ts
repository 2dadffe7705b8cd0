import { useContext, useEffect, useState } from 'react';
import { showSecureAlert } from '#/ui/modal';
import { useChat } from '../chat/useChat';
import { useMessengerStack } from '../navigation/routes';
import { TileContext } from '../seams/tileSeams';
import { useT } from '../ui/text';
import { useRemoval } from '../ui/useRemoval';
import type { ActionSheetThread } from './stubs';

/** The thread whose actions are open, and what "Delete conversation" does with it. */
export function useThreadActions() {
  const t = useT();
  const { navigate } = useMessengerStack();
  const { deleteConversation } = useRemoval();
  const [thread, setThread] = useState<ActionSheetThread | null>(null);
  const { openNonce } = useContext(TileContext);
  useEffect(() => setThread(null), [openNonce]);
  const isSaved = useChat((chat) => thread !== null && chat.personFor(thread.id)?.saved === true);

  const remove = ({ id, isGroup }: ActionSheetThread) => {
    if (isGroup) return navigate('GroupDetails', { groupId: id });
    showSecureAlert(
      t('messages.messagesTab.delete_conversation'),
      isSaved
        ? 'Deletes this conversation from your phone. They stay in your contacts because you saved them.'
        : 'Deletes this conversation and removes them from your contacts. The other person keeps their copy.',
      [
        { text: 'Cancel', style: 'cancel' },
        { text: 'Delete', style: 'destructive', onPress: () => deleteConversation(id) },
      ],
    );
  };

  return { thread, open: setThread, close: () => setThread(null), remove };
}
