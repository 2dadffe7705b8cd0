import { say } from '#/platform/screenReader';
import { useChat } from '../chat/useChat';
import { forgetMessageDraft } from './messageDraft';
import { useT } from './text';

/** Removes a conversation, and with it what was typed there and not sent. */
export function useRemoval() {
  const t = useT();
  const { blockPeer, deleteConversation, leaveGroup } = useChat();
  return {
    blockPeer(peer: string) {
      forgetMessageDraft(peer);
      void blockPeer(peer);
      // The request or the page on which it was pressed goes at once.
      say(t('messages.settingsDetail.blocked'));
    },
    deleteConversation(peer: string) {
      forgetMessageDraft(peer);
      void deleteConversation(peer);
    },
    leaveGroup(group: string) {
      forgetMessageDraft(group);
      leaveGroup(group);
    },
  };
}
