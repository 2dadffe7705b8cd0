import { useEffect, useEffectEvent } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { type Outcome, settle } from '#/api/outcome';
import { ignoreFailure } from '#/inBackground';
import { useDraft } from '#/ui/drafts';
import { useLoaded, useReturnToApp } from '#/ui/loading';
import { type EnquiryMessage, getConversationMessages, markConversationRead, sendConversationMessage } from './client';

/** The loaded messages, then the sent ones that are not among them yet. */
export const withSent = (stored: readonly EnquiryMessage[], sent: readonly EnquiryMessage[]) => [
  ...stored,
  ...sent.filter(({ id }) => !stored.some((message) => message.id === id)),
];

interface Sending {
  /** Replies that may not be among the loaded messages yet. */
  sent: readonly EnquiryMessage[];
  isSending: boolean;
  /** The last reply, unless it was sent, with the messages that were there before it. */
  failed: { body: string; known?: ReadonlySet<string>; outcome: Outcome } | null;
}

const IDLE: Sending = { sent: [], isSending: false, failed: null };

/** One enquiry: what was written, and the reply that is being typed. */
export function useEnquiryThread(conversationId: string) {
  const { token } = useAuth();
  const thread = useLoaded((session) => getConversationMessages(session, conversationId));
  const reply = useDraft(`escorts.reply.${conversationId}`, '');
  // Kept outside the page, so that opening it again during a send does not offer to send the same reply twice.
  const sending = useDraft(`escorts.sending.${conversationId}`, IDLE);
  const { sent, isSending, failed } = sending.value;
  const messages = thread.value && withSent(thread.value, sent);

  // Messages are marked as read once they are shown: after a failed load they still count as new in the inbox.
  const lastShown = thread.value?.findLast(({ sender }) => sender !== 'me')?.id;
  const markRead = useEffectEvent(() => markConversationRead(token, conversationId).catch(ignoreFailure));
  useEffect(() => {
    if (lastShown) void markRead();
  }, [lastShown]);

  useReturnToApp(thread.reload);

  async function send() {
    const body = reply.value.trim();
    if (!body || isSending) return;
    const before = failed?.body === body ? failed : null;
    const known = before ? before.known : messages && new Set(messages.map(({ id }) => id));
    sending.patch({ isSending: true, failed: null });
    const outcome = await settle(sendConversationMessage(token, conversationId, body, known), before?.outcome);
    sending.update((now) => ({
      sent: outcome.end === 'done' ? [...now.sent, outcome.answer] : now.sent,
      isSending: false,
      failed: outcome.end === 'done' ? null : { body, known, outcome },
    }));
    if (outcome.end === 'done') reply.clearSent(reply.value);
    // The member may have written something else meanwhile.
    void thread.reload();
  }

  return {
    messages: messages ?? (sent.length > 0 ? sent : undefined),
    error: thread.error,
    isLoading: thread.isLoading,
    reload: thread.reload,
    reply: reply.value,
    setReply: reply.set,
    isSending,
    hasFailed: failed !== null,
    send,
  };
}
