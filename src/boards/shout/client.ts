import { apiRequest } from '#/api/client';
import { unreadable } from '#/api/http';
import type { Change } from '#/api/outcome';
import { idOf, recordsIn, withTexts } from '#/api/records';
import { reportBody } from '../report/reasons';

export const SHOUT_TYPES = ['stay', 'partner', 'ask'] as const;
export type ShoutType = (typeof SHOUT_TYPES)[number];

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
  /** A poster counts as verified unless the back end says otherwise. */
  poster: { name: string; verified?: boolean; area?: string; timeOnShout?: string };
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

/** Answers the state of the new shout; any but "live" says that a person reads it first. */
export const createShout = (token: Token, body: NewShout): Change<string> => ({
  async send() {
    const answer = await apiRequest<{ state?: string } | null>('/shout/mine', { method: 'POST', token, body });
    return answer?.state || 'waiting';
  },
  async find() {
    const mayBeSent = ({ headline, state }: MyShout) =>
      headline === body.headline && (state === 'live' || state === 'waiting');
    for (const { id, state } of (await getMyShouts(token)).filter(mayBeSent)) {
      // The list may come without the notes.
      if ((await getMyShout(token, id)).note === (body.note ?? '')) return state;
    }
    return false;
  },
});

interface AnyShout {
  id: string;
  headline: string;
  poster?: { name: string; area?: string; timeOnShout?: string };
}

/** `texts` are the members that a page draws beside the headline. */
function shoutFrom<Shout extends AnyShout>(answer: Shout, ...texts: (keyof Shout)[]): Shout {
  const { poster } = answer;
  return {
    ...withTexts(answer, 'headline', ...texts),
    id: idOf(answer.id),
    ...(poster && { poster: withTexts(poster, 'name', 'area', 'timeOnShout') }),
  };
}

/** An entry that cannot be shown is left out. An answer without a list fails: it would read as an empty one. */
async function getShouts<Shout extends AnyShout>(token: Token, path: string, ...texts: (keyof Shout)[]) {
  const answer = await apiRequest<{ shouts?: Shout[] } | null>(path, { token });
  if (!Array.isArray(answer?.shouts)) throw unreadable();
  return recordsIn<Shout>(answer.shouts)
    .map((shout) => shoutFrom(shout, ...texts))
    .filter(({ id, headline }) => id && headline !== undefined);
}

export const getBoard = async (token: Token) =>
  (await getShouts<BoardShout>(token, '/shout/board', 'body')).filter(({ poster }) => poster?.name !== undefined);

export async function getPost(postId: string, token: Token): Promise<ShoutDetail> {
  const post = await apiRequest<ShoutDetail | null>(`/shout/post/${encodeURIComponent(postId)}`, { token });
  if (typeof post?.poster?.name !== 'string') throw unreadable();
  return shoutFrom(post, 'note', 'area');
}

export async function getAnswerTarget(token: Token, postId: string): Promise<AnswerTarget> {
  const target = await apiRequest<AnswerTarget>(`/shout/answer-target/${encodeURIComponent(postId)}`, { token });
  return withTexts(target, 'typeLabel', 'headline');
}

const OWN_TEXTS = ['typeLabel', 'displayState', 'area', 'timeLeft', 'rejectionReason'] as const;

export const getMyShouts = (token: Token) => getShouts<MyShout>(token, '/shout/mine', ...OWN_TEXTS);

export async function getMyShout(token: Token, shoutId: string): Promise<MyShout> {
  const shout = await apiRequest<MyShout | null>(`/shout/mine/${encodeURIComponent(shoutId)}`, { token });
  if (typeof shout?.headline !== 'string') throw unreadable();
  // Missing where the shout has none.
  const { note = '', ...rest } = shoutFrom(shout, 'note', 'rejectionReason');
  return { ...rest, note, offering: shout.offering ?? null };
}

export const takeDownMyShout = (token: Token, shoutId: string): Change => ({
  send: () => apiRequest(`/shout/mine/${encodeURIComponent(shoutId)}/take-down`, { method: 'POST', token }),
  find: async () => !(await getMyShouts(token)).some(({ id, canTakeDown }) => id === shoutId && canTakeDown),
});

/** No call tells whether a report has arrived. */
export function reportShout(token: Token, postId: string, reason: string, note?: string): Change {
  const body = reportBody(reason, note);
  return { send: () => apiRequest(`/shout/report/${encodeURIComponent(postId)}`, { method: 'POST', token, body }) };
}

export const getShoutCard = (token: Token, postId: string) =>
  apiRequest<ShoutCardInfo>(`/shout/card/${encodeURIComponent(postId)}`, { token });
