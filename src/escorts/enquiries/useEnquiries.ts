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

  /** After a failure, too, the lists are loaded anew: the back end may have taken the change. */
  const change = (call: Promise<unknown>, show: () => void) => call.then(show).finally(() => void reload());

  return {
    conversations: open.value,
    blocked: blocked.value ?? [],
    error: open.error,
    isLoading: open.isLoading,
    reload,

    setArchived: ({ id }: EnquiryConversation, archived: boolean) =>
      change(archived ? archiveConversation(token, id) : unarchiveConversation(token, id), () =>
        open.change((all) => all.map((other) => (other.id === id ? { ...other, archived } : other))),
      ).catch((error: unknown) => showToast(messageOf(error))),

    block: ({ id, counterparty }: EnquiryConversation) =>
      change(blockConversation(token, id), () => {
        open.change((all) => all.filter((other) => other.id !== id));
        blocked.change((all) => [...all, { id, counterparty, blocked_at: new Date().toISOString() }]);
      }),

    unblock: ({ id }: BlockedEnquiry) =>
      change(unblockConversation(token, id), () => blocked.change((all) => all.filter((other) => other.id !== id))),
  };
}
