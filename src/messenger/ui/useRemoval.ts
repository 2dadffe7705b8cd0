import { useChat } from '../chat/useChat';
import { forgetMessageDraft } from './messageDraft';

/** Removes a conversation, and with it what was typed there and not sent. */
export function useRemoval() {
  const { blockPeer, deleteConversation, leaveGroup } = useChat();
  return {
    blockPeer(peer: string) {
      forgetMessageDraft(peer);
      void blockPeer(peer);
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
