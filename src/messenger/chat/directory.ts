import { log } from '#/base/log';
import type { EngineContext } from './engineContext';
import { isUnresolvedHandle, type People } from './people';
import { createWatch } from './store/watch';

/** Photos are looked up at most every five minutes. */
const PHOTO_AGE_MS = 300_000;
/** Before an unknown handle is looked up again. Each time twice as long: its owner may have left for good. */
const FIRST_PAUSE_MS = 10_000;
const LONGEST_PAUSE_MS = 3_600_000;
/** Limits the requests of one round, for example after a start. */
const ROUND_SIZE = 10;

export type Directory = ReturnType<typeof createDirectory>;

/** Looks up handles and photos. */
export function createDirectory(context: EngineContext, people: People) {
  const { store, rest, now } = context;
  const { peers, groups, groupInvites, messages, blocked } = store;
  /** The time of the next lookup, by user id. */
  const nextAt = new Map<string, number>();
  const pauses = new Map<string, number>();
  const watchKnown = createWatch<Set<string>>();
  /** The known users at the last round. */
  let lastKnown = new Set<string>();
  /** Users whose photos are still to be looked up since they were last due. */
  let queue = new Set<string>();
  /** Photos of people without an entry: members of groups. */
  const memberPhotos = store.changes.cell<ReadonlyMap<string, string>>(new Map());

  const isResolved = (user: string) => {
    const entry = peers.get(user);
    return entry !== undefined && !isUnresolvedHandle(user, entry.handle);
  };

  function tryLater(user: string) {
    const pause = pauses.get(user) ?? FIRST_PAUSE_MS;
    nextAt.set(user, now() + pause);
    pauses.set(user, Math.min(2 * pause, LONGEST_PAUSE_MS));
  }

  async function lookUp(user: string) {
    if ((nextAt.get(user) ?? 0) > now()) return;
    nextAt.set(user, Number.POSITIVE_INFINITY);
    try {
      const { username, photo } = await rest.resolveUserId(context.session().session, user);
      const block = blocked.get(user);
      if (username && block && isUnresolvedHandle(user, block.handle)) {
        blocked.set(user, { ...block, handle: `@${username}` });
      }
      // Does not add an entry for somebody whose conversation was deleted meanwhile.
      if (username && !isResolved(user) && shown().has(user)) {
        people.ensurePeer(user);
        const entry = peers.get(user);
        if (entry) people.setPeer(user, { ...entry, handle: `@${username}` });
      }
      keepPhoto(user, photo);
      if (username) nextAt.set(user, now() + PHOTO_AGE_MS);
      else tryLater(user);
    } catch (error) {
      log.warn('handle', 'could not resolve peer handle', error);
      tryLater(user);
    }
  }

  function keepPhoto(user: string, photo?: string) {
    const entry = peers.get(user);
    if (entry) {
      const { photo: _, ...rest } = entry;
      people.setPeer(user, { ...rest, ...(photo && { photo }) });
      return;
    }
    const photos = new Map(memberPhotos.get());
    photos.delete(user);
    if (photo) photos.set(user, photo);
    memberPhotos.set(photos);
  }

  /** The users that conversations and groups can show: peers, members, who invites, and senders without an entry. */
  function shown() {
    const members = groups.entries().flatMap(([, group]) => group.members);
    const hosts = groupInvites.entries().map(([, { owner }]) => owner);
    const strangers = messages
      .ids()
      .filter((id) => !peers.has(id) && messages.rows(id).some((row) => row.system !== 'phoneChanged'));
    return new Set([...strangers, ...peers.ids(), ...members, ...hosts].filter((user) => user !== context.me));
  }

  /** Also those who were blocked before their handles were known. */
  const known = () =>
    new Set([
      ...shown(),
      ...blocked.entries().flatMap(([user, { handle }]) => (isUnresolvedHandle(user, handle) ? user : [])),
    ]);

  return {
    /** Adds a placeholder entry for a new user id and looks up its handle. */
    register(user: string) {
      // Somebody who writes again after their conversation was deleted does not wait for the next lookup.
      if (!peers.has(user)) nextAt.delete(user);
      people.ensurePeer(user);
      if (!isResolved(user)) lookUp(user);
    },

    /**
     * Run every few seconds while there is a connection. Photos are looked up again, once, when there are new users or
     * the app has come to the front; unknown handles until they are known, and first.
     */
    refresh() {
      const users = watchKnown(known);
      const isDue = (user: string) => (nextAt.get(user) ?? 0) <= now();
      const added = users === lastKnown ? [] : [...users].filter((user) => !lastKnown.has(user));
      // Nor does anybody else who comes back. With an infinite time, a lookup is under way.
      for (const user of added)
        if (!isResolved(user) && nextAt.get(user) !== Number.POSITIVE_INFINITY) nextAt.delete(user);
      if (added.length > 0) queue = new Set([...users].filter(isDue));
      lastKnown = users;
      const unresolved = [...users].filter((user) => !isResolved(user));
      const due = [...new Set([...unresolved, ...queue])].filter((user) => users.has(user) && isDue(user));
      for (const user of due.slice(0, ROUND_SIZE)) {
        queue.delete(user);
        lookUp(user);
      }
    },

    /** Makes the next rounds look up all photos again. */
    forgetAges() {
      nextAt.clear();
      pauses.clear();
      lastKnown = new Set();
    },

    reads: {
      photoFor: (user: string) => peers.get(user)?.photo ?? memberPhotos.get().get(user),
    },
  };
}
