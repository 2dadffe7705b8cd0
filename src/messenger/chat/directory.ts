import type { EngineContext } from './engineContext';
import { isUnresolvedHandle, type People } from './people';

/** Photos change now and then; a handle that is not known yet is asked for again soon. */
const photoAge = 300_000;
const nextTry = 10_000;
/** How many users one round asks about, so that a start does not ask for everybody at once. */
const roundSize = 10;

export type Directory = ReturnType<typeof createDirectory>;

/** Learns from the back end how people are called and what they look like. */
export function createDirectory(context: EngineContext, people: People) {
  const { store, rest, now } = context;
  const { peers, groups, messages } = store;
  /** When each user may be asked about again. */
  const nextAt = new Map<string, number>();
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
      // A conversation that was deleted meanwhile leaves no entry behind.
      if (username && !isResolved(user) && known().has(user)) {
        people.ensurePeer(user);
        const entry = peers.get(user);
        if (entry) people.setPeer(user, { ...entry, handle: `@${username}` });
      }
      keepPhoto(user, photo);
      nextAt.set(user, now() + (username ? photoAge : nextTry));
    } catch (error) {
      console.warn('[handle] could not resolve peer handle:', error instanceof Error ? error.message : error);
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

  /** Everybody whom a screen may show. */
  function known() {
    const members = groups.entries().flatMap(([, group]) => group.members);
    const strangers = messages
      .ids()
      .filter((id) => !peers.has(id) && messages.rows(id).some((row) => row.system !== 'phoneChanged'));
    return new Set([...strangers, ...peers.ids(), ...members].filter((user) => user !== context.me));
  }

  return {
    /** Gives somebody who turns up for the first time an entry, and asks how they are called. */
    register(user: string) {
      people.ensurePeer(user);
      if (!isResolved(user)) lookUp(user);
    },

    /** Run every few seconds while there is a connection. */
    refresh() {
      const due = [...known()].filter((user) => (nextAt.get(user) ?? 0) <= now());
      for (const user of due.slice(0, roundSize)) lookUp(user);
    },

    /** Back in the foreground, everybody's photo is looked up anew. */
    forgetAges() {
      nextAt.clear();
    },

    reads: {
      photoFor: (user: string) => peers.get(user)?.photo ?? memberPhotos.get().get(user),
    },
  };
}
