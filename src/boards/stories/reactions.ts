import { createStore } from '#/base/store';
import type { OveloPost, ReactionResult } from './client';

/** The member's own reaction to a story, and the counts that came with the last answer. */
interface Reaction {
  mine: string | null;
  /** All reactions to the story, from the last answer. */
  counts?: Record<string, number>;
  isSending: boolean;
  /** Sequence number of the last answer; 0 before the first. */
  answer: number;
}

/** A story with the time of its load. */
export interface LoadedStory extends OveloPost {
  /** Sequence number of the last answer when this story was requested. Later answers are newer than the story. */
  answersBefore: number;
  /** The age on the card is worked out for this time. */
  loadedAt: number;
}

/** Sets the reaction on the back end; null removes it. */
type Send = (reactionKey: string | null) => Promise<ReactionResult>;

/** What a card shows: the newer of the loaded story and the last answer. A choice that is being sent comes first. */
export function reactionsOf(story: LoadedStory, reaction: Reaction | undefined) {
  const isNewer = reaction !== undefined && reaction.answer > story.answersBefore;
  return {
    mine: reaction && (isNewer || reaction.isSending) ? reaction.mine : (story.my_reaction ?? null),
    counts: (isNewer && reaction.counts) || story.reaction_counts || {},
  };
}

/**
 * The reactions of one member. A tapped one is shown as chosen at once; its count waits for the back end. One request
 * runs for each story at a time and the newest tap decides what is sent next, so the back end ends with the last choice.
 */
export function createReactions() {
  const { get, set, subscribe } = createStore<ReadonlyMap<string, Reaction>>(new Map());
  let answers = 0;

  const put = (storyId: string, reaction: Reaction) => set(new Map(get()).set(storyId, reaction));
  const chosen = (storyId: string) => get().get(storyId)?.mine ?? null;

  return {
    get,
    subscribe,
    /** To be stored with stories that are requested now. */
    answersSoFar: () => answers,

    /** Rejects when the last choice could not be sent; the story then shows again what the back end knows. */
    async react(story: LoadedStory, reactionKey: string, send: Send): Promise<void> {
      const before = get().get(story.id);
      const mine = reactionsOf(story, before).mine === reactionKey ? null : reactionKey;
      put(story.id, { answer: 0, ...before, mine, isSending: true });
      if (before?.isSending) return;

      let answered: Reaction = before ?? { mine: null, isSending: false, answer: 0 };
      for (;;) {
        const sent = chosen(story.id);
        let failure: { error: unknown } | null = null;
        try {
          const { my_reaction, reaction_counts } = await send(sent);
          answers += 1;
          answered = { mine: my_reaction ?? null, counts: reaction_counts, isSending: false, answer: answers };
        } catch (error) {
          failure = { error };
        }
        if (chosen(story.id) !== sent) continue;
        put(story.id, answered);
        if (failure) throw failure.error;
        return;
      }
    },
  };
}

export type Reactions = ReturnType<typeof createReactions>;
