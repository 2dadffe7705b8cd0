import { unreadable } from '#/api/http';
import { type Change, newEntry } from '#/api/outcome';
import type { Wire } from '#/api/records';
import { escortsRequest, getList, post, type Token } from '../client';
import { blockedFrom, enquiryFrom, messageFrom } from '../records';

export interface EnquiryConversation {
  id: string;
  /** "closed"; every other value means open. */
  status: string;
  archived?: boolean;
  unread?: number;
  counterparty?: { name?: string };
  /** The newest message; missing in an empty conversation. */
  last?: { snippet: string; at: string } | null;
}

export interface BlockedEnquiry {
  id: string;
  counterparty?: { name?: string };
  blocked_at?: string;
}

export interface EnquiryMessage {
  id: string;
  /** "me" for the provider's own messages. */
  sender: string;
  body: string;
  created_at: string;
  /** Taken down by a moderator. */
  removed?: boolean;
}

export interface SafetyReport {
  targetType: 'message' | 'conversation';
  targetRef: string;
  /** One of the codes of the report reasons. */
  reason: string;
  details?: string;
}

const enquiryPath = (id: string, action: string) => `/v1/conversations/${encodeURIComponent(id)}/${action}`;

export const getConversations = async (token: Token) =>
  (await getList(token, '/v1/conversations', 'conversations')).map(enquiryFrom);

export const getBlockedConversations = async (token: Token) =>
  (await getList(token, '/v1/conversations/blocked', 'blocked')).map(blockedFrom);

export const getConversationMessages = async (token: Token, id: string) =>
  (await getList(token, enquiryPath(id, 'messages'), 'messages')).map(messageFrom);

/** Sends a reply. `known` are the messages that are there before it. */
export const sendConversationMessage = (
  token: Token,
  id: string,
  body: string,
  known: readonly EnquiryMessage[] | undefined,
): Change<EnquiryMessage> => ({
  async send() {
    const answer = await escortsRequest<Wire | null>(enquiryPath(id, 'messages'), {
      token,
      method: 'POST',
      body: { body },
    });
    if (!answer?.id) throw unreadable();
    return messageFrom({ ...answer, sender: 'me', body });
  },
  find: newEntry(known, async () =>
    (await getConversationMessages(token, id)).filter((message) => message.sender === 'me' && message.body === body),
  ),
});

export const markConversationRead = (token: Token, id: string) => post(token, enquiryPath(id, 'read'));

const archiving =
  (action: string, archived: boolean) =>
  (token: Token, id: string): Change => ({
    send: () => post(token, enquiryPath(id, action)),
    find: async () => (await getConversations(token)).some((other) => other.id === id && other.archived === archived),
  });
export const archiveConversation = archiving('archive', true);
export const unarchiveConversation = archiving('unarchive', false);

const blocking =
  (action: string, blocked: boolean) =>
  (token: Token, id: string): Change => ({
    send: () => post(token, enquiryPath(id, action)),
    find: async () => (await getBlockedConversations(token)).some((other) => other.id === id) === blocked,
  });
export const blockConversation = blocking('block', true);
export const unblockConversation = blocking('unblock', false);

/** No call tells whether a report has arrived. */
export function submitSafetyReport(token: Token, { details, ...report }: SafetyReport): Change {
  const written = details?.trim();
  return { send: () => post(token, '/v1/safety/reports', written ? { ...report, details: written } : report) };
}
