import { useEffect, useEffectEvent } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { ignoreFailure } from '#/inBackground';
import { useDraft } from '#/ui/drafts';
import { useLoaded } from '#/ui/loading';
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
  /** The last reply was not sent. */
  hasFailed: boolean;
}

const IDLE: Sending = { sent: [], isSending: false, hasFailed: false };

/** One enquiry: what was written, and the reply that is being typed. */
export function useEnquiryThread(conversationId: string) {
  const { token } = useAuth();
  const thread = useLoaded((session) => getConversationMessages(session, conversationId));
  const reply = useDraft(`escorts.reply.${conversationId}`, '');
  // Kept outside the page, so that opening it again during a send does not offer to send the same reply twice.
  const sending = useDraft(`escorts.sending.${conversationId}`, IDLE);
  const { sent, isSending, hasFailed } = sending.value;
  const messages = thread.value && withSent(thread.value, sent);

  // Messages are marked as read once they are shown: after a failed load they still count as new in the inbox.
  const lastShown = thread.value?.findLast(({ sender }) => sender !== 'me')?.id;
  const markRead = useEffectEvent(() => markConversationRead(token, conversationId).catch(ignoreFailure));
  useEffect(() => {
    if (lastShown) void markRead();
  }, [lastShown]);

  /** Looks for a reply that may have arrived although its answer was lost. */
  async function findLost(body: string): Promise<EnquiryMessage | undefined> {
    const now = await getConversationMessages(token, conversationId).catch(() => null);
    if (!now) return undefined;
    const known = new Set(messages?.map(({ id }) => id));
    thread.put(now);
    return (
      messages && now.find((message) => message.sender === 'me' && message.body === body && !known.has(message.id))
    );
  }

  async function send() {
    const body = reply.value.trim();
    if (!body || isSending) return;
    sending.patch({ isSending: true, hasFailed: false });
    // An empty answer fails here, too.
    const message = await sendConversationMessage(token, conversationId, body)
      .then(({ id, created_at }): EnquiryMessage => ({ id, created_at, sender: 'me', body }))
      .catch(() => findLost(body));
    sending.update((now) => ({
      sent: message ? [...now.sent, message] : now.sent,
      isSending: false,
      hasFailed: !message,
    }));
    if (message) {
      reply.clearSent(reply.value);
      if (!thread.value) void thread.reload();
    }
  }

  return {
    messages: messages ?? (sent.length > 0 ? sent : undefined),
    error: thread.error,
    isLoading: thread.isLoading,
    reload: thread.reload,
    reply: reply.value,
    setReply: reply.set,
    isSending,
    hasFailed,
    send,
  };
}
