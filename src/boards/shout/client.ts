import { apiRequest } from '#/api/client';

export type ShoutType = 'stay' | 'partner' | 'ask';

export interface ShoutFlag {
  /** The code of a guardrail that matched while the shout was being written. */
  code: string;
  removedBeforeSending: boolean;
}

export interface NewShout {
  type: ShoutType;
  headline: string;
  note?: string;
  /** Of a place to stay: true for "I have somewhere". null for the other types. */
  offering: boolean | null;
  flags: ShoutFlag[];
}

export interface BoardShout {
  id: string;
  type: ShoutType;
  headline: string;
  body?: string;
  expiresAt?: number | null;
  isOwn: boolean;
  poster: { name: string; verified: boolean; area?: string; timeOnShout?: string };
}

export interface ShoutDetail {
  id: string;
  type: ShoutType;
  headline: string;
  note: string;
  area?: string;
  expiresAt: number | null;
  isOwn: boolean;
  poster: { name: string; area?: string; timeOnShout?: string };
}

/** Whether and how the signed-in member may answer a post. */
export interface AnswerTarget {
  canAnswer: boolean;
  isOwn: boolean;
  /** The poster as a member of the messenger. */
  peer?: { id: string; handle: string };
  typeLabel?: string;
  headline?: string;
}

export interface MyShout {
  id: string;
  type: ShoutType;
  typeLabel: string;
  /** "live", "waiting" or another state that only `displayState` explains. */
  state: string;
  displayState: string;
  headline: string;
  note: string;
  offering: boolean | null;
  area?: string;
  timeLeft?: string;
  rejectionReason?: string;
  canTakeDown: boolean;
}

/** The card of a post that a conversation started from. */
export interface ShoutCardInfo {
  /** "live", "expired", or anything else for a post that is gone. */
  status: string;
  typeLabel: string;
  headline: string;
}

type Token = string | null;

export const createShout = (token: Token, body: NewShout) =>
  apiRequest<{ state: string }>('/shout/mine', { method: 'POST', token, body });

export const getBoard = async (token: Token) =>
  (await apiRequest<{ shouts: BoardShout[] }>('/shout/board', { token })).shouts;

export const getPost = (postId: string, token: Token) =>
  apiRequest<ShoutDetail>(`/shout/post/${encodeURIComponent(postId)}`, { token });

export const getAnswerTarget = (token: Token, postId: string) =>
  apiRequest<AnswerTarget>(`/shout/answer-target/${encodeURIComponent(postId)}`, { token });

export const getMyShouts = async (token: Token) =>
  (await apiRequest<{ shouts: MyShout[] }>('/shout/mine', { token })).shouts;

export const getMyShout = (token: Token, shoutId: string) =>
  apiRequest<MyShout>(`/shout/mine/${encodeURIComponent(shoutId)}`, { token });

export async function takeDownMyShout(token: Token, shoutId: string): Promise<void> {
  await apiRequest(`/shout/mine/${encodeURIComponent(shoutId)}/take-down`, { method: 'POST', token });
}

export async function reportShout(token: Token, postId: string, reason: string, note = ''): Promise<void> {
  const said = note.trim();
  const body = said ? { reason, note: said } : { reason };
  await apiRequest(`/shout/report/${encodeURIComponent(postId)}`, { method: 'POST', token, body });
}

export const getShoutCard = (token: Token, postId: string) =>
  apiRequest<ShoutCardInfo>(`/shout/card/${encodeURIComponent(postId)}`, { token });
