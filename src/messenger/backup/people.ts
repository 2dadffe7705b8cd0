import type { ChatEngine } from '../chat/engine';
import type { BackupPerson } from '../chat/records';
import { createWatch } from '../chat/store/watch';
import type { KeptState } from './backupState';

/** As much of the chats as the backup uses. */
export type PeopleInChats = Pick<ChatEngine, 'subscribe' | 'stored'> & {
  chat: Pick<ChatEngine['chat'], 'savedForBackup' | 'removedPeople' | 'restorePeople'>;
};

export type SavedPeople = ReturnType<typeof createPeople>;

/** The people of the chats: who is saved, and whom no copy brings back. */
export function createPeople({ chat, stored, subscribe }: PeopleInChats, kept: KeptState) {
  const watchSaved = createWatch<BackupPerson[]>();
  const readSaved = () => chat.savedForBackup();
  const saved = () => watchSaved(readSaved);
  const watchRemoved = createWatch<string[]>();
  const readRemoved = () => chat.removedPeople();
  const removedInChats = () => watchRemoved(readRemoved);

  /** A conversation that is deleted later takes with it what the chats know of a person. */
  function noteRemoved() {
    const present = new Set(saved().map(({ userId }) => userId));
    const before = kept.state.removed ?? [];
    const removed = [...new Set([...before, ...removedInChats()])].filter((id) => !present.has(id));
    if (removed.length !== before.length || removed.some((id) => !before.includes(id))) kept.change({ removed });
  }

  return {
    saved,
    noteRemoved,

    /** Gives how many of them are on this phone now. Resolves when they are stored. */
    async restore(people: BackupPerson[]): Promise<number> {
      noteRemoved();
      const { removed = [] } = kept.state;
      const count = chat.restorePeople(people.filter(({ userId }) => !removed.includes(userId)));
      await stored();
      return count;
    },

    /** Tells of each change to who is saved or removed. */
    follow(onChange: () => void) {
      let last: [BackupPerson[], string[]] | undefined;
      return subscribe(() => {
        const present: [BackupPerson[], string[]] = [saved(), removedInChats()];
        if (present.every((list, index) => list === last?.[index])) return;
        last = present;
        onChange();
      });
    },
  };
}
