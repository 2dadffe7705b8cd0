import { log } from '#/base/log';
import type { Calls } from './calls';
import type { EngineContext } from './engineContext';
import type { BlockedEntry } from './records';

/** Blocking, deleting and wiping. Encryption sessions are kept: messages in common groups need them. */
export function createRemoval(
  context: EngineContext,
  {
    askForGroupNews,
    calls,
    forgetKeys,
    handleOf,
    isInGroupWith,
    forget,
    forgetFrom,
  }: {
    askForGroupNews(user: string): Promise<void>;
    calls: Calls;
    forgetKeys(): Promise<void>;
    handleOf(user: string): string;
    isInGroupWith(user: string): boolean;
    forget(): void;
    /** Removes what the user has waiting for groups. */
    forgetFrom(user: string): void;
  },
) {
  const { store, rest, now } = context;
  const { messages, peers, accepted, safety, shoutCards, shoutRefByPeer, promotedShouts, people, blocked } = store;
  const { lastRead, unblocked } = store;

  function removeThread(peer: string) {
    messages.remove(peer);
    for (const collection of [accepted, shoutCards, shoutRefByPeer, promotedShouts]) collection.delete(peer);
    // A common group goes on showing who wrote.
    if (!isInGroupWith(peer)) peers.delete(peer);
  }

  /** Sends the blocks and unblocks that the back end has not confirmed. On this phone they hold at once. */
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
    if (failure) log.warn('block', 'not told yet', failure.reason);
  }

  /** Runs one after the other, so that a block and its removal reach the back end in order. */
  let telling = Promise.resolve();
  function tellQuietly() {
    telling = telling.then(tellBackEnd).catch((error) => log.warn('block', 'not told yet', error));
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
        blocked.set(peer, { handle: handleOf(peer), blockedAt: now(), untold: true });
        unblocked.delete(peer);
        removeThread(peer);
        safety.delete(peer);
        people.delete(peer);
        forgetFrom(peer);
        await tellQuietly();
      },

      async unblock(peer: string) {
        if (!blocked.has(peer)) return;
        blocked.delete(peer);
        unblocked.set(peer, true);
        await tellQuietly();
      },

      async deleteConversation(peer: string) {
        const isAccepted = accepted.has(peer);
        removeThread(peer);
        lastRead.delete(peer);
        if (people.get(peer)?.saved) {
          // The calls of a saved person still ring.
          if (isAccepted) accepted.set(peer, true);
          return;
        }
        safety.delete(peer);
        people.delete(peer);
      },

      /** Continues after a step that fails; the next start then repeats the wipe before it reads anything. */
      async wipe() {
        const { wiping } = store;
        const forgetChats = async () => {
          forget();
          await store.wipe();
        };
        const callsEnded = calls.end();
        let isComplete = true;
        for (const step of [wiping.resetSettings, wiping.begin, () => callsEnded, forgetKeys, forgetChats]) {
          await step().catch((error) => {
            isComplete = false;
            log.warn('wipe', 'not complete yet', error);
          });
        }
        if (isComplete) await wiping.end();
      },
    },
  };
}
