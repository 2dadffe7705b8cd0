import { apiRequest } from '#/api/client';
import { type Change, newEntry } from '#/api/outcome';
import type { SentId } from '#/api/records';
import { getDrillDone, readMember, readRecords } from '../records';
import { hasAccepted } from './rules';

/** One of the at most three people whom the user's alarm reaches, or who are asked to be one. */
export interface CircleMember {
  id: string;
  member_name?: string | null;
  avatar_url?: string | null;
  /** "accepted" once the member has said yes. */
  state: string;
  /** "accepted" when the user is in this member's three as well. */
  reciprocal_state?: string | null;
  /** An alarm would arrive on the member's phone now. */
  reachable?: boolean;
}

/** An open invitation into another person's three. */
export interface InvitationEntry {
  id: string;
  member_name?: string | null;
}

/** A person who has asked the user into their three, answered or not. */
export interface AskedYouEntry {
  id: string;
  owner_id: SentId;
  name?: string | null;
  username?: string | null;
  avatar_url?: string | null;
  state: string;
}

const pathOf = (id: string, action = '') => `/circle/${encodeURIComponent(id)}${action}`;
export const getCircle = async (token: string) =>
  readRecords<CircleMember>((await apiRequest<{ members: unknown } | null>('/circle', { token }))?.members, [
    'member_name',
    'avatar_url',
  ]);

export const completeDrill = (token: string): Change => ({
  send: () => apiRequest('/circle/drill-complete', { method: 'POST', token, idempotent: true }),
  find: () => getDrillDone(token),
});

export const getInvitations = async (token: string) =>
  readRecords<InvitationEntry>(
    (await apiRequest<{ invitations: unknown } | null>('/circle/invitations', { token }))?.invitations,
    ['member_name'],
  );

export async function getAskedYou(token: string): Promise<AskedYouEntry[]> {
  const answer = await apiRequest<{ asked: unknown } | null>('/circle/asked-you', { token });
  return readRecords<AskedYouEntry>(answer?.asked, ['name', 'username', 'avatar_url']);
}

/** `known` are the members before. */
const invitation = (token: string, path: string, body: object, known: CircleMember[] | undefined): Change => ({
  send: () => apiRequest(path, { method: 'POST', token, body }),
  find: newEntry(known, () => getCircle(token)),
});

export const invite = (token: string, username: string, known?: CircleMember[]) =>
  invitation(token, '/circle/invite', { username }, known);

export const inviteByMemberId = (token: string, memberId: SentId, known?: CircleMember[]) =>
  invitation(token, '/circle/invite-by-id', { memberId }, known);

/** An answer to somebody who has asked the user into their three; `isMade` sees it in what is still asked of her. */
const answerInvite =
  (action: string, isMade: (entry: AskedYouEntry | undefined) => boolean) =>
  (token: string, id: string): Change => ({
    send: () => apiRequest(pathOf(id, action), { method: 'POST', token, idempotent: true, isHeldFor: true }),
    find: async () => isMade((await getAskedYou(token)).find((entry) => entry.id === id)),
  });

const isGone = (entry: AskedYouEntry | undefined) => entry?.state !== 'invited' && entry?.state !== 'accepted';

export const acceptInvite = answerInvite('/accept', (entry) => entry !== undefined && hasAccepted(entry));
export const declineInvite = answerInvite('/decline', isGone);
/** Puts an open invitation off, or leaves another person's three. */
export const dismissInvite = answerInvite('/dismiss', isGone);

export const removeMember = (token: string, id: string): Change => ({
  send: () => apiRequest(pathOf(id), { method: 'DELETE', token }),
  find: async () => !(await getCircle(token)).some((member) => member.id === id),
});

export async function getCallNumber(token: string): Promise<string | null> {
  const number = await readMember(token, '/circle/call-number', 'call_number');
  return typeof number === 'string' ? number : null;
}

export const setCallNumber = (token: string, number: string | null): Change => ({
  send: () => apiRequest('/circle/call-number', { method: 'PUT', token, body: { number } }),
  find: async () => (await getCallNumber(token)) === number,
});
