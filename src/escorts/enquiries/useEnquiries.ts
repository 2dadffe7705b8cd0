import { useAuth } from '#/api/AuthProvider';
import { messageOf } from '#/api/http';
import { useLoaded } from '#/ui/loading';
import { showToast } from '#/ui/toast';
import { confirmed } from '../confirmed';
import {
  archiveConversation,
  type BlockedEnquiry,
  blockConversation,
  type EnquiryConversation,
  getBlockedConversations,
  getConversations,
  unarchiveConversation,
  unblockConversation,
} from './client';

/**
 * The conversations that members have begun, and the members who are blocked. A change is shown as soon as the back end
 * has made it; answers to earlier loads are ignored from then on.
 */
export function useEnquiries() {
  const { token } = useAuth();
  const open = useLoaded(getConversations);
  const blocked = useLoaded(getBlockedConversations);
  const reload = async () => {
    await Promise.all([open.reload(), blocked.reload()]);
  };

  const change = (call: Promise<unknown>, show: () => void, wasTaken: () => Promise<boolean>) =>
    confirmed(call.then(show), wasTaken).finally(() => void reload());
  const isBlocked = async (id: string) => (await blocked.lookUp())?.some((enquiry) => enquiry.id === id);

  return {
    /** Undefined until both lists have loaded: the filters depend on either. */
    conversations: blocked.isFirstLoad ? undefined : open.value,
    blocked: blocked.value ?? [],
    error: open.error,
    isLoading: open.isLoading,
    reload,

    setArchived: ({ id }: EnquiryConversation, archived: boolean) =>
      change(
        archived ? archiveConversation(token, id) : unarchiveConversation(token, id),
        () => open.change((all) => all.map((other) => (other.id === id ? { ...other, archived } : other))),
        async () => (await open.lookUp())?.some((other) => other.id === id && !!other.archived === archived) ?? false,
      ).catch((error: unknown) => showToast(messageOf(error))),

    block: ({ id, counterparty }: EnquiryConversation) =>
      change(
        blockConversation(token, id),
        () => {
          open.change((all) => all.filter((other) => other.id !== id));
          blocked.change((all) => [...all, { id, counterparty, blocked_at: new Date().toISOString() }]);
        },
        async () => (await isBlocked(id)) === true,
      ),

    unblock: ({ id }: BlockedEnquiry) =>
      change(
        unblockConversation(token, id),
        () => blocked.change((all) => all.filter((other) => other.id !== id)),
        async () => (await isBlocked(id)) === false,
      ),
  };
}
