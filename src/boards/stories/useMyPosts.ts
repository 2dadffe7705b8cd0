/*
 * Loads the member's stories page by page, hides those dismissed on this phone and offers two ways
 * to take one off the list. remove waits for the back end before it changes the loaded pages,
 * while clear hides the story at once and sends the deletion in the background.
 */
import { useEffect, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { createAttempts, settle } from '#/api/outcome';
import { inBackground } from '#/base/inBackground';
import { usePages, useReturnToApp } from '#/ui/loading';
import { showToast } from '#/ui/toast';
import { deletePost, getMyPosts, type OveloPost } from './client';
import { dismissPost, getDismissedPosts } from './dismissed';

/** The member's own stories, without those that were cleared from the list on this phone. */
export function useMyPosts() {
  const { token } = useAuth();
  const [dismissed, setDismissed] = useState<ReadonlySet<string>>(new Set());
  const [attempt] = useState(createAttempts);
  const { change, loadMore, ...pages } = usePages<OveloPost & { loadedAt: number }, string>(async (session, cursor) => {
    const page = await getMyPosts(session, cursor);
    const loadedAt = Date.now();
    return { items: page.items.map((story) => ({ ...story, loadedAt })), next: page.next_cursor || null };
  });
  useReturnToApp(pages.reload);

  useEffect(() => {
    // Merged with the current set instead of replacing it, so a story cleared before the stored
    // ids arrive stays hidden.
    void getDismissedPosts().then((stored) => setDismissed((current) => new Set([...stored, ...current])));
  }, []);

  const items = pages.items?.filter(({ id }) => !dismissed.has(id));
  // A page may hold nothing but cleared stories.
  const needsMore = items?.length === 0 && pages.hasMore && !pages.error;
  // pages.items is a dependency because needsMore can stay true over two cleared pages in a row;
  // without it the second would not ask for a third. A load error ends the chain.
  useEffect(() => {
    if (needsMore) loadMore();
  }, [needsMore, pages.items]);

  return {
    ...pages,
    loadMore,
    items,
    isFirstLoad: pages.isFirstLoad || needsMore,

    async remove(postId: string) {
      const outcome = await attempt(deletePost(token, postId), postId);
      if (outcome.end !== 'done') {
        showToast(outcome.error.message);
        return pages.reload();
      }
      change((stories) => stories.filter(({ id }) => id !== postId));
      showToast('Story deleted.');
    },

    clear(postId: string) {
      setDismissed((current) => new Set(current).add(postId));
      void dismissPost(postId);
      // The story stays hidden on this phone even when the deletion fails.
      if (token) inBackground(settle(deletePost(token, postId)));
      showToast('Cleared from your list.');
    },
  };
}
