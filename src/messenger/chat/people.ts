import type { EngineContext } from './engineContext';
import type { BackupPerson, PeerEntry, PersonRecord, PersonView, ProvenanceKind, ProvenanceNote } from './records';

const AVATAR_COLORS = 6;
export const UNKNOWN_HANDLE = 'Someone';

/** The avatar colour of any id. */
export function colorFor(id: string): number {
  let hash = 0;
  for (let at = 0; at < id.length; at += 1) hash = (Math.imul(hash, 31) + id.charCodeAt(at)) >>> 0;
  return hash % AVATAR_COLORS;
}

/** The first character of a name or handle, whole even where it is an emoji. */
export const initialOf = (text: string) => [...text.replace(/^@/, '')][0]?.toUpperCase() ?? '?';

/** Whether the user's handle is not known yet. */
export const isUnresolvedHandle = (user: string, handle: string) => handle === UNKNOWN_HANDLE || handle === `@${user}`;

export type People = ReturnType<typeof createPeople>;

/** The peer directory, with an entry for every known user id, and the contacts: people talked to or saved. */
export function createPeople(
  { store, now }: Pick<EngineContext, 'store' | 'now'>,
  { onSaved }: { onSaved(person: PersonRecord): void },
) {
  const { peers, people, safety, accepted, blocked, messages } = store;
  /** How contact began, by user id. Moves into the contact record when that is made. */
  const pendingNotes = new Map<string, ProvenanceNote>();

  /** Stores a directory entry and copies its handle, colour and avatar into the contact. */
  function setPeer(user: string, entry: PeerEntry) {
    peers.set(user, entry);
    const person = people.get(user);
    const { colorIndex, avatar } = entry;
    const handle = isUnresolvedHandle(user, entry.handle) ? person?.handle : entry.handle;
    if (
      !person ||
      !handle ||
      (person.handle === handle && person.colorIndex === colorIndex && person.avatar === avatar)
    )
      return;
    people.set(user, { ...person, handle, colorIndex, avatar });
  }

  function newPerson(user: string, at: number): PersonRecord {
    const entry = peers.get(user);
    return {
      userId: user,
      handle: entry?.handle ?? UNKNOWN_HANDLE,
      colorIndex: entry?.colorIndex ?? colorFor(user),
      ...(entry?.avatar && { avatar: entry.avatar }),
      firstContactAt: at,
      lastTalkedAt: at,
    };
  }

  function viewOf(person: PersonRecord): PersonView {
    const { userId, name, provenance, lastTalkedAt } = person;
    const { handle, colorIndex, avatar } = peers.get(userId) ?? person;
    return {
      userId,
      handle,
      name,
      initial: initialOf(name ?? handle),
      colorIndex,
      avatar,
      saved: person.saved === true,
      lastTalkedAt,
      safety: safety.get(userId)?.checkedAt ? 'checked' : 'unchecked',
      provenance,
    };
  }

  /**
   * Stores a contact from a backup or from another device of the account. A saved one may write and call here, too,
   * unless blocked, or while a request of theirs waits for an answer.
   */
  function adoptPerson(user: string, person: PersonRecord) {
    people.set(user, person);
    const hasThread = messages.rows(user).some(({ system }) => system !== 'phoneChanged');
    if (person.saved && !blocked.has(user) && !hasThread) accepted.set(user, true);
  }

  const steps = {
    setPeer,
    adoptPerson,

    /** The handle that is known of somebody, else a placeholder. */
    handleOf: (user: string) => peers.get(user)?.handle ?? people.get(user)?.handle ?? UNKNOWN_HANDLE,

    /** Adds an entry for a user id without one: a placeholder, unless the handle is known from the contact. */
    ensurePeer(user: string) {
      if (!peers.has(user)) setPeer(user, { handle: steps.handleOf(user), colorIndex: colorFor(user) });
    },

    /** Keeps the first note about a user and ignores later ones. */
    noteProvenance(user: string, kind: ProvenanceKind) {
      if (people.get(user)?.provenance || pendingNotes.has(user)) return;
      pendingNotes.set(user, { kind, at: now() });
    },

    /** Called for each row of a conversation: makes the contact, or updates when it was last talked to. */
    touch(user: string, at: number) {
      const held = people.get(user);
      if (held) {
        if (at > held.lastTalkedAt) people.set(user, { ...held, lastTalkedAt: at });
        return;
      }
      const provenance = pendingNotes.get(user);
      pendingNotes.delete(user);
      people.set(user, { ...newPerson(user, at), ...(provenance && { provenance }) });
    },
  };

  return {
    ...steps,

    reads: {
      people: () =>
        people
          .entries()
          .map(([, person]) => viewOf(person))
          .sort((a, b) => b.lastTalkedAt - a.lastTalkedAt),

      personFor(user: string): PersonView | undefined {
        const person = people.get(user);
        return person && { ...viewOf(person), savedAt: person.savedAt };
      },

      nameFor: (user: string) => people.get(user)?.name,
      handleFor: (user: string) => (user ? steps.handleOf(user) : ''),

      savedForBackup: (): BackupPerson[] =>
        people.entries().flatMap(([userId, { handle, name, provenance, firstContactAt, saved, savedAt }]) => {
          if (!saved) return [];
          return {
            userId,
            handle: peers.get(userId)?.handle ?? handle,
            ...(name && { name }),
            ...(provenance && { provenance }),
            firstContactAt,
            saved,
            ...(savedAt && { savedAt }),
          };
        }),

      removedPeople: () => [
        ...people.entries().flatMap(([userId, { saved }]) => (saved === false ? [userId] : [])),
        ...blocked.ids(),
      ],
    },

    actions: {
      registerPeer(
        user: string,
        handle: string,
        colorIndex?: number,
        avatar?: string,
        provenance?: ProvenanceKind,
        photo?: string,
      ) {
        if (!user) return;
        if (provenance) steps.noteProvenance(user, provenance);
        const held = peers.get(user);
        const entry: PeerEntry = {
          handle,
          colorIndex: colorIndex ?? held?.colorIndex ?? colorFor(user),
          ...(held?.avatar && { avatar: held.avatar }),
          ...(held?.photo && { photo: held.photo }),
          ...(avatar && { avatar }),
          ...(photo && { photo }),
        };
        setPeer(user, entry);
        store.accepted.set(user, true);
      },

      /** Saving without a name removes an earlier one. */
      savePerson(user: string, name?: string) {
        if (!user) return;
        const held = people.get(user) ?? newPerson(user, now());
        const { name: _, ...rest } = held;
        const given = name?.trim();
        const person = { ...rest, saved: true, savedAt: held.savedAt ?? now(), ...(given && { name: given }) };
        people.set(user, person);
        onSaved(person);
      },

      unsavePerson(user: string) {
        const held = people.get(user);
        if (!held) return;
        const { savedAt: _, ...rest } = held;
        const person = { ...rest, saved: false };
        people.set(user, person);
        onSaved(person);
      },

      /** Leaves saved contacts as they are. Others become saved and take the name from the list. */
      restorePeople(list: BackupPerson[]) {
        for (const person of list) {
          const {
            userId,
            handle = UNKNOWN_HANDLE,
            name,
            provenance,
            firstContactAt,
            savedAt = firstContactAt,
          } = person;
          const colorIndex = colorFor(userId);
          if (!peers.has(userId)) peers.set(userId, { handle, colorIndex });
          const held = people.get(userId);
          if (held?.saved) continue;
          adoptPerson(userId, {
            userId,
            handle,
            colorIndex,
            firstContactAt,
            lastTalkedAt: firstContactAt,
            ...(provenance && { provenance }),
            ...held,
            saved: true,
            savedAt,
            ...(name && { name }),
          });
        }
        return list.length;
      },
    },
  };
}
