import { useAuth } from '#/api/AuthProvider';
import { type Change, settle } from '#/api/outcome';
import { prolongTap } from '#/platform/touch';
import { useLoaded, useReturnToApp } from '#/ui/loading';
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
} from './client';

/**
 * The conversations that members have begun, and the members who are blocked. A change is shown as soon as the back end
 * has made it; the lists are not loaded for it, since the back end may show it there some seconds late.
 */
export function useEnquiries() {
  const { token } = useAuth();
  const open = useLoaded(getConversations);
  const blocked = useLoaded(getBlockedConversations);
  const reload = async () => {
    await Promise.all([open.reload(), blocked.reload()]);
  };
  useReturnToApp(reload);

  async function change(made: Change, show: () => void) {
    const outcome = await settle(made);
    prolongTap();
    if (outcome.end === 'done') show();
    else void reload();
    return outcome;
  }

  return {
    /** Undefined until both lists have loaded: the filters depend on either. */
    conversations: blocked.isFirstLoad ? undefined : open.value,
    blocked: blocked.value ?? [],
    error: open.error,
    isLoading: open.isLoading,
    reload,

    async setArchived({ id }: EnquiryConversation, archived: boolean) {
      const outcome = await change((archived ? archiveConversation : unarchiveConversation)(token, id), () =>
        open.change((all) => all.map((other) => (other.id === id ? { ...other, archived } : other))),
      );
      if (outcome.end !== 'done') showToast(outcome.error.message);
    },

    block: ({ id, counterparty }: EnquiryConversation) =>
      change(blockConversation(token, id), () => {
        open.change((all) => all.filter((other) => other.id !== id));
        blocked.change((all) => [...all, { id, counterparty, blocked_at: new Date().toISOString() }]);
      }),

    unblock: ({ id }: BlockedEnquiry) =>
      change(unblockConversation(token, id), () => {
        blocked.change((all) => all.filter((other) => other.id !== id));
        void open.reload();
      }),
  };
}
