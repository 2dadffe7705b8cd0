import { ignoreEnvelope } from '../core/envelope';
import type { Calls } from './calls';
import { type EngineContext, reasonOf } from './engineContext';
import type { BlockedEntry } from './records';

export type Removal = ReturnType<typeof createRemoval>;

/** Blocking, deleting and wiping. Sessions stay, since what somebody writes to a common group needs them. */
export function createRemoval(
  context: EngineContext,
  {
    calls,
    forgetKeys,
    isInGroupWith,
    forget,
  }: { calls: Calls; forgetKeys(): Promise<void>; isInGroupWith(user: string): boolean; forget(): void },
) {
  const { store, rest, now } = context;
  const { messages, peers, accepted, safety, shoutCards, shoutRefByPeer, promotedShouts, people, blocked } = store;
  const { lastRead, unblocked } = store;

  function removeThread(peer: string) {
    messages.remove(peer);
    for (const collection of [peers, accepted, shoutCards, shoutRefByPeer, promotedShouts]) collection.delete(peer);
  }

  /**
   * While somebody is blocked, the back end drops also the keys and changes of common groups. They come again once there
   * is a new session.
   */
  async function askForGroupNews(peer: string) {
    await context.manager().renewSessions(peer);
    await context.send(peer, ignoreEnvelope());
  }

  /** What the back end has not heard of yet. Blocks and unblocks hold on this phone meanwhile. */
  async function tellBackEnd() {
    const { session } = context.session();
    const blocks = blocked.entries().filter(([, block]) => block.untold);
    const results = await Promise.allSettled([
      ...blocks.map(async ([peer, block]) => {
        await rest.blockUser(session, peer);
        const { untold: _, ...told } = block;
        if (blocked.get(peer) === block) blocked.set(peer, told);
      }),
      ...unblocked.ids().map(async (peer) => {
        await rest.unblockUser(session, peer);
        if (blocked.has(peer)) return;
        if (isInGroupWith(peer)) await askForGroupNews(peer);
        unblocked.delete(peer);
      }),
    ]);
    const failure = results.find((result) => result.status === 'rejected');
    if (failure) console.warn('[block] not told yet:', reasonOf(failure.reason));
  }

  /** One after the other: a block and its end must not overtake each other. */
  let telling = Promise.resolve();
  function tellQuietly() {
    telling = telling.then(tellBackEnd).catch((error) => console.warn('[block] not told yet:', reasonOf(error)));
    return telling;
  }

  return {
    /** Run every few seconds while there is a connection. */
    retry: tellQuietly,

    reads: {
      blockedList: (): BlockedEntry[] =>
        blocked
          .entries()
          .map(([peerId, { handle, blockedAt }]) => ({ peerId, handle, blockedAt }))
          .sort((a, b) => b.blockedAt - a.blockedAt),
    },

    actions: {
      async blockPeer(peer: string) {
        if (!peer) return;
        blocked.set(peer, { handle: peers.get(peer)?.handle ?? peer, blockedAt: now(), untold: true });
        unblocked.delete(peer);
        removeThread(peer);
        safety.delete(peer);
        people.delete(peer);
        await tellQuietly();
      },

      async unblock(peer: string) {
        if (!blocked.has(peer)) return;
        blocked.delete(peer);
        unblocked.set(peer, true);
        await tellQuietly();
      },

      async deleteConversation(peer: string) {
        removeThread(peer);
        lastRead.delete(peer);
        if (people.get(peer)?.saved) return;
        safety.delete(peer);
        people.delete(peer);
      },

      /** Passes over what cannot be written: the next start erases it before it reads anything. */
      async wipe() {
        const { wiping } = store;
        const forgetChats = async () => {
          forget();
          await store.wipe();
        };
        calls.end();
        let isComplete = true;
        for (const step of [wiping.begin, forgetKeys, forgetChats]) {
          await step().catch((error) => {
            isComplete = false;
            console.warn('[wipe] not complete yet:', reasonOf(error));
          });
        }
        if (isComplete) await wiping.end();
      },
    },
  };
}
