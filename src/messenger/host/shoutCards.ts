import { inBackground } from '#/base/inBackground';
import { getShoutCard } from '#/boards/shared';
import type { ShoutCard } from '../seams/tileSeams';

const FRESH_MS = 30_000;

/**
 * The cards of the Shout posts that conversations began with. `resolve` answers from memory; a missing or old card is
 * fetched in the background, for the next call.
 */
export function createShoutCards(getToken: () => string | null, now: () => number = Date.now) {
  const cards = new Map<string, { card: ShoutCard; at: number }>();
  const underWay = new Set<string>();

  async function fetch(token: string, postRef: string) {
    try {
      const { status, typeLabel, headline } = await getShoutCard(token, postRef);
      const isThere = (status === 'live' || status === 'expired') && !!typeLabel && !!headline;
      cards.set(postRef, { card: isThere ? { status, typeLabel, headline } : { status: 'removed' }, at: now() });
    } finally {
      underWay.delete(postRef);
    }
  }

  return function resolve(postRef: string): ShoutCard | null {
    const known = cards.get(postRef);
    const token = getToken();
    if (token && !underWay.has(postRef) && (!known || now() - known.at > FRESH_MS)) {
      underWay.add(postRef);
      inBackground(fetch(token, postRef));
    }
    return known?.card ?? null;
  };
}
