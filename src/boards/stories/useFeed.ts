import { useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { settle } from '#/api/outcome';
import { usePages } from '#/ui/loading';
import { showToast } from '#/ui/toast';
import { clearReaction, getFeed, getReactionsConfig, type OveloPost, type ReactionConfig, setReaction } from './client';

/** The stories that are live, page after page, with the reactions on offer and the member's own. */
export function useFeed() {
  const { token } = useAuth();
  const [offered, setOffered] = useState<readonly ReactionConfig[]>([]);

  const { change, ...pages } = usePages<OveloPost & { loadedAt: number }, string>(async (session, cursor) => {
    const [page, config] = await Promise.all([getFeed(session, cursor), cursor ? null : getReactionsConfig(session)]);
    if (config) setOffered(config);
    const loadedAt = Date.now();
    return { items: page.items.map((story) => ({ ...story, loadedAt })), next: page.next_cursor || null };
  });

  /** Gives a reaction to a story, or takes it back. The story shows it once the back end has answered. */
  async function react({ id, my_reaction }: OveloPost, key: string) {
    const outcome = await settle(my_reaction === key ? clearReaction(token, id) : setReaction(token, id, key));
    if (outcome.end !== 'done') return showToast(outcome.error.message);
    const { my_reaction: mine, reaction_counts } = outcome.answer;
    change((stories) =>
      stories.map((story) => (story.id === id ? { ...story, my_reaction: mine, reaction_counts } : story)),
    );
  }

  return { ...pages, offered, react };
}
