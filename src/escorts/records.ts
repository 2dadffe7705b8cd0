import { textOf, type Wire } from '#/api/records';
import type { District, ListingMedia } from './client';
import type { BlockedEnquiry, EnquiryConversation, EnquiryMessage } from './enquiries/client';

const counterpartyOf = (value: unknown) => ({ name: textOf((value as Wire | null | undefined)?.name) });

export function enquiryFrom({ id, status, archived, unread, counterparty, last }: Wire): EnquiryConversation {
  const { snippet, at } = (last ?? {}) as Wire;
  return {
    id: String(id),
    status: textOf(status),
    archived: archived === true,
    unread: Number(unread) || 0,
    counterparty: counterpartyOf(counterparty),
    last: last ? { snippet: textOf(snippet), at: textOf(at) } : null,
  };
}

export const blockedFrom = ({ id, counterparty, blocked_at }: Wire): BlockedEnquiry => ({
  id: String(id),
  counterparty: counterpartyOf(counterparty),
  blocked_at: textOf(blocked_at),
});

export const messageFrom = ({ id, sender, body, created_at, removed }: Wire): EnquiryMessage => ({
  id: String(id),
  sender: textOf(sender),
  body: textOf(body),
  created_at: textOf(created_at),
  removed: removed === true,
});

export const mediaFrom = ({
  id,
  kind,
  state,
  reject_reason,
  position,
  created_at,
  url,
  poster,
}: Wire): ListingMedia => ({
  id: String(id),
  kind: textOf(kind ?? 'photo'),
  state: textOf(state),
  reject_reason: textOf(reject_reason),
  position: Number(position) || 0,
  created_at: textOf(created_at),
  url: textOf(url),
  poster: textOf(poster),
});

export const districtFrom = ({ code, label, city, position }: Wire): District => ({
  code: textOf(code),
  label: textOf(label),
  city: textOf(city),
  position: Number(position) || 0,
});
