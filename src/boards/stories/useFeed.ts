import { useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { messageOf } from '#/api/http';
import { answerOf, settle } from '#/api/outcome';
import { usePages } from '#/ui/loading';
import { showToast } from '#/ui/toast';
import { getFeed, getReactionsConfig, type ReactionConfig, setReaction } from './client';
import { createReactions, type LoadedStory } from './reactions';

/** The stories that are live, page after page, with the reactions on offer and the member's own. */
export function useFeed() {
  const { token } = useAuth();
  const [reactions] = useState(createReactions);
  const [offered, setOffered] = useState<readonly ReactionConfig[]>([]);

  const pages = usePages<LoadedStory, string>(
    async (session, cursor) => {
      const answersBefore = reactions.answersSoFar();
      const [page, config] = await Promise.all([getFeed(session, cursor), cursor ? null : getReactionsConfig(session)]);
      if (config) setOffered(config);
      const loadedAt = Date.now();
      return {
        items: page.items.map((story) => ({ ...story, answersBefore, loadedAt })),
        next: page.next_cursor || null,
      };
    },
    ({ id }) => id,
  );

  function react(story: LoadedStory, key: string) {
    const send = (wanted: string | null) => answerOf(settle(setReaction(token, story.id, wanted)));
    reactions.react(story, key, send).catch((error) => showToast(messageOf(error)));
  }

  return { ...pages, offered, reactions, react };
}
