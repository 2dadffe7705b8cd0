import { useAuth } from '#/api/AuthProvider';
import { messageOf } from '#/api/http';
import { useLoaded } from '#/ui/loading';
import { showToast } from '#/ui/toast';
import {
  archiveConversation,
  type BlockedEnquiry,
  blockConversation,
  type EnquiryConversation,
  getBlockedConversations,
  getConversations,
  unarchiveConversation,
  unblockConversation,
} from '../client';

/**
 * The conversations that members have begun, and the members who are blocked. A change is shown as soon as the back end
 * has taken it; a list that was asked for earlier no longer counts then.
 */
export function useEnquiries() {
  const { token } = useAuth();
  const open = useLoaded(getConversations);
  const blocked = useLoaded(getBlockedConversations);
  const reload = async () => {
    await Promise.all([open.reload(), blocked.reload()]);
  };

  return {
    conversations: open.value,
    blocked: blocked.value ?? [],
    error: open.error,
    isLoading: open.isLoading,
    reload,

    async setArchived({ id }: EnquiryConversation, archived: boolean) {
      await (archived ? archiveConversation(token, id) : unarchiveConversation(token, id)).then(
        () => open.change((all) => all.map((other) => (other.id === id ? { ...other, archived } : other))),
        (error: unknown) => showToast(messageOf(error)),
      );
      await reload();
    },

    async block({ id, counterparty }: EnquiryConversation) {
      await blockConversation(token, id).finally(reload);
      open.change((all) => all.filter((other) => other.id !== id));
      blocked.change((all) => [...all, { id, counterparty, blocked_at: new Date().toISOString() }]);
      void reload();
    },

    async unblock({ id }: BlockedEnquiry) {
      await unblockConversation(token, id);
      blocked.change((all) => all.filter((other) => other.id !== id));
      void reload();
    },
  };
}
