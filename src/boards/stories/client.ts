import { createHandoffClient } from '#/api/handoffSession';
import { ApiError, answerError, unreadable } from '#/api/http';
import type { Change } from '#/api/outcome';
import { idOf, isRecord, recordsIn, withTexts } from '#/api/records';
import { config } from '#/base/config';
import { reportBody } from '../report/reasons';

export const OVELO_BASE = config.storiesUrl;

/** What every call of the stories back end rejects with. */
export class OveloError extends ApiError {
  override name = 'OveloError';
}

/** One story. The last two members stand on the member's own stories. */
export interface OveloPost {
  id: string;
  /** A name for readers, never that of the writer's account. */
  username: string;
  body: string;
  created_at: string;
  reaction_counts?: Record<string, number>;
  my_reaction?: string | null;
  state?: string;
  reject_reason?: string | null;
}

export interface OveloPage {
  items: OveloPost[];
  /** Asks for the page after this one; the last page has none. */
  next_cursor?: string | null;
}

export interface ReactionConfig {
  key: string;
  emoji: string;
  label: string;
  enabled: boolean;
  order: number;
}

export type ReactionResult = Required<Pick<OveloPost, 'my_reaction' | 'reaction_counts'>>;

export const { getSession: getOveloSession, request: oveloRequest } = createHandoffClient({
  targetApp: 'ovelo',
  name: 'Ovelo',
  baseUrl: OVELO_BASE,
  handoffPath: '/v1/auth/handoff',
  handoffBody: (token) => ({ handoff_token: token }),
  readSession: ({ session_token, expires_at }) => ({
    token: session_token,
    expiresAtMs: Date.parse(String(expires_at)),
  }),
  pauseMs: 0,
  failure: (status, message) => new OveloError(status, message),
  errorOf(status, text) {
    const { message, details, code, isFromBackEnd } = answerError(status, text);
    return new OveloError(status, message, details, code, isFromBackEnd);
  },
});

type Token = string | null;

const storyPath = (id: string) => `/v1/posts/${encodeURIComponent(id)}`;
const withCursor = (path: string, cursor?: string | null) =>
  cursor ? `${path}?cursor=${encodeURIComponent(cursor)}` : path;

/** An entry that cannot be shown is left out. An answer without a list fails: it would read as "no stories". */
async function getPage(token: Token, path: string): Promise<OveloPage> {
  const page = await oveloRequest<Partial<OveloPage> | null>(path, { token });
  if (!Array.isArray(page?.items)) throw unreadable();
  const stories = recordsIn<OveloPost>(page.items).map((story) => ({
    ...withTexts(story, 'username', 'body', 'state', 'reject_reason'),
    id: idOf(story.id),
  }));
  return { items: stories.filter(({ id, body }) => id && body !== undefined), next_cursor: page.next_cursor };
}

export const getFeed = (token: Token, cursor?: string | null) => getPage(token, withCursor('/v1/feed', cursor));

export const getMyPosts = (token: Token, cursor?: string | null) =>
  getPage(token, withCursor('/v1/posts/mine', cursor));

/** Looks through the pages of a list until the story is found; undefined where it is not there. */
async function findStory(getStories: typeof getFeed, token: Token, postId: string): Promise<OveloPost | undefined> {
  let cursor: string | null | undefined;
  do {
    const page = await getStories(token, cursor);
    const story = page.items.find(({ id }) => id === postId);
    if (story) return story;
    cursor = page.next_cursor;
  } while (cursor);
  return undefined;
}

/** States of a story that is up, or is being read. */
const SENT_STATES: readonly unknown[] = ['approved', 'pending', 'auto_held'];

export const createPost = (token: Token, body: string): Change => ({
  send: () => oveloRequest('/v1/posts', { token, method: 'POST', body: { body } }),
  find: async () =>
    (await getMyPosts(token)).items.some((story) => story.body === body && SENT_STATES.includes(story.state)),
});

/** The list of the member's own stories may still hold it, marked as deleted. */
export const deletePost = (token: Token, postId: string): Change => ({
  send: () => oveloRequest(storyPath(postId), { token, method: 'DELETE' }),
  async find() {
    const story = await findStory(getMyPosts, token, postId);
    return !story || story.state === 'removed_by_author';
  },
});

/** No call tells whether a report has arrived. */
export const reportPost = (token: Token, postId: string, reason: string, note?: string): Change => ({
  send: () => oveloRequest(`${storyPath(postId)}/report`, { token, method: 'POST', body: reportBody(reason, note) }),
});

/** Sets the member's reaction to a story. */
export const setReaction = (token: Token, postId: string, key: string) => changeReaction(token, postId, key);
export const clearReaction = (token: Token, postId: string) => changeReaction(token, postId, null);

const changeReaction = (token: Token, postId: string, wanted: string | null): Change<ReactionResult> => ({
  async send() {
    const path = `${storyPath(postId)}/reaction`;
    const answer = await (wanted === null
      ? oveloRequest<ReactionResult | null>(path, { token, method: 'DELETE' })
      : oveloRequest<ReactionResult | null>(path, { token, method: 'PUT', body: { reaction_key: wanted } }));
    if (!isRecord(answer?.reaction_counts)) throw unreadable();
    return answer;
  },
  async find() {
    const { my_reaction = null, reaction_counts = {} } = (await findStory(getFeed, token, postId)) ?? {};
    return my_reaction === wanted && { my_reaction, reaction_counts };
  },
});

/** The reactions on offer, in the order in which they are shown. */
export async function getReactionsConfig(token: Token): Promise<ReactionConfig[]> {
  const answer = await oveloRequest<ReactionConfig[] | { reactions?: ReactionConfig[] } | null>(
    '/v1/reactions/config',
    {
      token,
    },
  );
  const all = Array.isArray(answer) ? answer : (answer?.reactions ?? []);
  return all.filter((reaction) => reaction?.enabled === true).sort((a, b) => a.order - b.order);
}
