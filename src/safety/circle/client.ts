import { apiRequest } from '#/api/client';
import { readRecords } from '../records';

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
  owner_id: string;
  name?: string | null;
  username?: string | null;
  avatar_url?: string | null;
  state: string;
}

const pathOf = (id: string, action = '') => `/circle/${encodeURIComponent(id)}${action}`;
const answerInvite = (action: string) => (token: string, id: string) =>
  apiRequest(pathOf(id, action), { method: 'POST', token, idempotent: true, isHeldFor: true });

export const getCircle = async (token: string) =>
  readRecords<CircleMember>((await apiRequest<{ members: unknown }>('/circle', { token })).members, [
    'member_name',
    'avatar_url',
  ]);

export const getDrillDone = async (token: string) =>
  (await apiRequest<{ drill_done: boolean }>('/circle/status', { token })).drill_done;

export const completeDrill = (token: string) =>
  apiRequest('/circle/drill-complete', { method: 'POST', token, idempotent: true });

export const getInvitations = async (token: string) =>
  readRecords<InvitationEntry>(
    (await apiRequest<{ invitations: unknown }>('/circle/invitations', { token })).invitations,
    ['member_name'],
  );

export const getAskedYou = async (token: string) =>
  readRecords<AskedYouEntry>((await apiRequest<{ asked: unknown }>('/circle/asked-you', { token })).asked, [
    'name',
    'username',
    'avatar_url',
  ]);

export const invite = (token: string, username: string) =>
  apiRequest('/circle/invite', { method: 'POST', token, body: { username } });

export const inviteByMemberId = (token: string, memberId: string) =>
  apiRequest('/circle/invite-by-id', { method: 'POST', token, body: { memberId } });

export const acceptInvite = answerInvite('/accept');
export const declineInvite = answerInvite('/decline');
/** Puts an open invitation off, or leaves another person's three. */
export const dismissInvite = answerInvite('/dismiss');

export const removeMember = (token: string, id: string) => apiRequest(pathOf(id), { method: 'DELETE', token });

export async function getCallNumber(token: string): Promise<string | null> {
  const { call_number: number } = await apiRequest<{ call_number: unknown }>('/circle/call-number', { token });
  return typeof number === 'string' ? number : null;
}

export const setCallNumber = (token: string, number: string | null) =>
  apiRequest('/circle/call-number', { method: 'PUT', token, body: { number } });
