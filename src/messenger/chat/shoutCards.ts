import type { EngineContext } from './engineContext';

const cardAge = 60_000;

export type ShoutCards = ReturnType<typeof createShoutCards>;

/** The Shout posts that conversations began with. */
export function createShoutCards({ store, seams, now }: EngineContext) {
  const { shoutCards, shoutRefByPeer } = store;

  /** The host answers from memory and asks the back end meanwhile, so a later call may know what this one does not. */
  function refreshShout(peer: string) {
    const postRef = shoutRefByPeer.get(peer);
    const held = shoutCards.get(peer);
    if (!postRef || (held && now() - held.resolvedAt < cardAge)) return;
    const card = seams().onResolveShoutPost?.(postRef);
    if (card) shoutCards.set(peer, { ...card, postRef, resolvedAt: now() });
  }

  return {
    /** Cards that are missing still. */
    refreshMissing() {
      for (const peer of shoutRefByPeer.ids()) if (!shoutCards.has(peer)) refreshShout(peer);
    },
    reads: { shoutCardFor: (peer: string) => shoutCards.get(peer) ?? null },
    actions: { refreshShout },
  };
}
