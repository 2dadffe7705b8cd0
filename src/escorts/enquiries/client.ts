import type { Wire } from '#/api/records';
import { getList, post, request, type Token } from '../client';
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
  (await getList<Wire>(token, '/v1/conversations', 'conversations')).map(enquiryFrom);

export const getBlockedConversations = async (token: Token) =>
  (await getList<Wire>(token, '/v1/conversations/blocked', 'blocked')).map(blockedFrom);

export const getConversationMessages = async (token: Token, id: string) =>
  (await getList<Wire>(token, enquiryPath(id, 'messages'), 'messages')).map(messageFrom);

export const sendConversationMessage = (token: Token, id: string, body: string) =>
  request<{ id: string; created_at: string }>(enquiryPath(id, 'messages'), { token, method: 'POST', body: { body } });

export const markConversationRead = (token: Token, id: string) => post(token, enquiryPath(id, 'read'));
export const archiveConversation = (token: Token, id: string) => post(token, enquiryPath(id, 'archive'));
export const unarchiveConversation = (token: Token, id: string) => post(token, enquiryPath(id, 'unarchive'));
export const blockConversation = (token: Token, id: string) => post(token, enquiryPath(id, 'block'));
export const unblockConversation = (token: Token, id: string) => post(token, enquiryPath(id, 'unblock'));

export function submitSafetyReport(token: Token, { details, ...report }: SafetyReport) {
  const written = details?.trim();
  return post(token, '/v1/safety/reports', written ? { ...report, details: written } : report);
}
