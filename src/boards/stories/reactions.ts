import { createStore } from '#/store';
import type { OveloPost, ReactionResult } from './client';

/** What the member's own reaction changes on a story that was loaded before it. */
interface Reaction {
  mine: string | null;
  /** Those of the story, once the back end has counted anew. */
  counts?: Record<string, number>;
  isSending?: boolean;
}

/** Sends the reaction that the story is to have; null takes it back. */
type Send = (reactionKey: string | null) => Promise<ReactionResult>;

/**
 * The reactions of one member. A tapped one is shown as chosen at once; its count waits for the back end. One request
 * runs for each story at a time and the newest tap decides what is sent next, so the back end ends with the last choice.
 */
export function createReactions() {
  const { get, set, subscribe } = createStore<ReadonlyMap<string, Reaction>>(new Map());
  let loads = 0;

  const put = (postId: string, reaction: Reaction | undefined) => {
    const next = new Map(get());
    if (reaction) next.set(postId, reaction);
    else next.delete(postId);
    set(next);
  };
  const chosen = (postId: string) => get().get(postId)?.mine ?? null;

  /** Rejects when the last choice could not be sent; the story then shows again what the back end knows. */
  async function react(post: OveloPost, reactionKey: string, send: Send): Promise<void> {
    const before = get().get(post.id);
    const shown = before ? before.mine : (post.my_reaction ?? null);
    put(post.id, { ...before, mine: shown === reactionKey ? null : reactionKey, isSending: true });
    if (before?.isSending) return;

    const loadsBefore = loads;
    let answered = before;
    for (;;) {
      const sent = chosen(post.id);
      let failure: unknown = null;
      try {
        const { my_reaction, reaction_counts } = await send(sent);
        answered = { mine: my_reaction ?? null, counts: reaction_counts };
      } catch (error) {
        failure = error ?? new Error('reaction not sent');
      }
      if (chosen(post.id) !== sent) continue;
      // Stories that were loaded meanwhile know more than an earlier answer.
      put(post.id, answered === before && loads !== loadsBefore ? undefined : answered);
      if (failure) throw failure;
      return;
    }
  }

  return {
    get,
    subscribe,
    react,
    /**
     * To be called when a load begins. What it returns is to be called when the stories have been replaced: they include
     * the reactions that were answered before the load. Later ones stay on top of them.
     */
    beginLoad() {
      const included = new Set([...get().values()].filter(({ isSending }) => !isSending));
      return () => {
        loads += 1;
        set(new Map([...get()].filter(([, reaction]) => !included.has(reaction))));
      };
    },
  };
}

export type Reactions = ReturnType<typeof createReactions>;
