import { reasonOf } from '#/inBackground';
import type { EngineContext } from './engineContext';
import { isUnresolvedHandle, type People } from './people';
import { createWatch } from './store/watch';

/** Photos are looked up at most every five minutes, unknown handles every ten seconds. */
const photoAge = 300_000;
const nextTry = 10_000;
/** Limits the requests of one round, for example after a start. */
const roundSize = 10;

export type Directory = ReturnType<typeof createDirectory>;

/** Looks up handles and photos. */
export function createDirectory(context: EngineContext, people: People) {
  const { store, rest, now } = context;
  const { peers, groups, messages } = store;
  /** The time of the next lookup, by user id. */
  const nextAt = new Map<string, number>();
  const watchKnown = createWatch<Set<string>>();
  /** The known users when all their photos were looked up last. */
  let lookedUp: Set<string> | undefined;
  /** Photos of people without an entry: members of groups. */
  const memberPhotos = store.changes.cell<ReadonlyMap<string, string>>(new Map());

  const isResolved = (user: string) => {
    const entry = peers.get(user);
    return entry !== undefined && !isUnresolvedHandle(user, entry.handle);
  };

  async function lookUp(user: string) {
    if ((nextAt.get(user) ?? 0) > now()) return;
    nextAt.set(user, Number.POSITIVE_INFINITY);
    try {
      const { username, photo } = await rest.resolveUserId(context.session().session, user);
      // Does not add an entry for somebody whose conversation was deleted meanwhile.
      if (username && !isResolved(user) && known().has(user)) {
        people.ensurePeer(user);
        const entry = peers.get(user);
        if (entry) people.setPeer(user, { ...entry, handle: `@${username}` });
      }
      keepPhoto(user, photo);
      nextAt.set(user, now() + (username ? photoAge : nextTry));
    } catch (error) {
      console.warn('[handle] could not resolve peer handle:', reasonOf(error));
      nextAt.set(user, now() + nextTry);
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

  /** The users that screens can show: peers, group members, and senders without an entry. */
  function known() {
    const members = groups.entries().flatMap(([, group]) => group.members);
    const strangers = messages
      .ids()
      .filter((id) => !peers.has(id) && messages.rows(id).some((row) => row.system !== 'phoneChanged'));
    return new Set([...strangers, ...peers.ids(), ...members].filter((user) => user !== context.me));
  }

  return {
    /** Adds a placeholder entry for a new user id and looks up its handle. */
    register(user: string) {
      people.ensurePeer(user);
      if (!isResolved(user)) lookUp(user);
    },

    /**
     * Run every few seconds while there is a connection. Photos are looked up again only after a change of the known
     * users, or when the app has come to the front.
     */
    refresh() {
      const users = watchKnown(known);
      const wanted = [...users].filter((user) => users !== lookedUp || !isResolved(user));
      const due = wanted.filter((user) => (nextAt.get(user) ?? 0) <= now());
      if (due.length === 0) lookedUp = users;
      for (const user of due.slice(0, roundSize)) lookUp(user);
    },

    /** Makes the next rounds look up all photos again. */
    forgetAges() {
      nextAt.clear();
      lookedUp = undefined;
    },

    reads: {
      photoFor: (user: string) => peers.get(user)?.photo ?? memberPhotos.get().get(user),
    },
  };
}
