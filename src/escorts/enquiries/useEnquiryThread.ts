import { useEffect, useEffectEvent, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { ignoreFailure } from '#/base/inBackground';
import { useDraft } from '#/ui/drafts';
import { useLoaded, useReturnToApp, useSending } from '#/ui/loading';
import { type EnquiryMessage, getConversationMessages, markConversationRead, sendConversationMessage } from './client';

/** The loaded messages, then the sent ones that are not among them yet. */
export const withSent = (stored: readonly EnquiryMessage[], sent: readonly EnquiryMessage[]) => [
  ...stored,
  ...sent.filter(({ id }) => !stored.some((message) => message.id === id)),
];

const NONE: readonly EnquiryMessage[] = [];

/** One enquiry: what was written, and the reply that is being typed. */
export function useEnquiryThread(conversationId: string) {
  const { token } = useAuth();
  const thread = useLoaded(getConversationMessages, conversationId);
  const reply = useDraft(`escorts.reply.${conversationId}`, '');
  /** Replies that may not be among the loaded messages yet. */
  const { value: sent, update: updateSent } = useDraft(`escorts.sent.${conversationId}`, NONE);
  const sending = useSending<EnquiryMessage>(`escorts.reply.${conversationId}`);
  const { failure } = sending;
  // What has failed before this visit shows only with the text that it is about.
  const [past] = useState(failure?.about === reply.value.trim() ? null : failure?.error);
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
    if (!body) return;
    const outcome = await sending.send(body, sendConversationMessage(token, conversationId, body, messages));
    if (outcome?.end === 'done') {
      updateSent((now) => [...now, outcome.answer]);
      reply.clearSent(reply.value);
    }
    // The member may have written something else meanwhile.
    if (outcome) void thread.reload();
  }

  return {
    messages: messages ?? (sent.length > 0 ? sent : undefined),
    error: thread.error,
    isLoading: thread.isLoading,
    reload: thread.reload,
    reply: reply.value,
    setReply: reply.set,
    isSending: sending.isBusy,
    hasFailed: failure !== null && failure.error !== past,
    send,
  };
}
