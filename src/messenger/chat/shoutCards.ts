import type { EngineContext } from './engineContext';

const CARD_AGE_MS = 60_000;

/** The Shout posts that conversations began with. */
export function createShoutCards({ store, seams, now }: EngineContext) {
  const { shoutCards, shoutRefByPeer } = store;
  let isFirstRound = true;

  /** The host answers from its cache and refreshes that in the background, so a later call may find a card. */
  function refreshShout(peer: string) {
    const postRef = shoutRefByPeer.get(peer);
    const held = shoutCards.get(peer);
    if (!postRef || (held && now() - held.resolvedAt < CARD_AGE_MS)) return;
    const card = seams().onResolveShoutPost?.(postRef);
    if (card) shoutCards.set(peer, { ...card, postRef, resolvedAt: now() });
  }

  return {
    /** Looks up all cards after a start, since posts may be gone, and later those that are still missing. */
    refresh() {
      for (const peer of shoutRefByPeer.ids()) if (isFirstRound || !shoutCards.has(peer)) refreshShout(peer);
      isFirstRound = false;
    },
    reads: { shoutCardFor: (peer: string) => shoutCards.get(peer) ?? null },
    actions: { refreshShout },
  };
}
