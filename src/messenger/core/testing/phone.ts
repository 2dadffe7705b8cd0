/*
 * Holds in three maps what a phone keeps: values, files and credentials, with a record store over
 * them. A restart makes a new store while the maps stay, so only what was written outlives it.
 */
import type { Credential, CredentialStore } from '#/platform/credentials.types';
import type { FileStore } from '#/platform/fileStore.types';
import type { KeyValueStore } from '#/platform/storage.types';
import { createRecordStore } from '../recordStore';

/** The memory of one phone, for tests with several of them. */
export function createTestPhone({ atRestBaseKey = null as string | null } = {}) {
  const values = new Map<string, string>();
  const files = new Map<string, Uint8Array>();
  const entries = new Map<string, Credential>();

  const storage: KeyValueStore = {
    get: async (key) => values.get(key) ?? null,
    async set(key, value) {
      // Looked up at each write, so a test can replace it at any time. Until it resolves, a read
      // gives the old value.
      await phone.beforeWriting(key);
      values.set(key, value);
    },
    remove: async (key) => void values.delete(key),
    names: async () => [...values.keys()],
    async compact() {},
  };
  const fileStore: FileStore = {
    read: async (name) => files.get(name) ?? null,
    write: async (name, bytes) => void files.set(name, bytes),
    remove: async (name) => void files.delete(name),
    names: async () => [...files.keys()],
  };
  // Only reading and setting a credential need the store unlocked; `has`, `names` and `remove`
  // work while it is locked. `phone` is declared further down, so this may run only after the
  // first store has been made.
  const unlocked = async () => {
    if (phone.locked) throw new Error('The credential store is locked');
  };
  const credentials: CredentialStore = {
    get: (service) => unlocked().then(() => entries.get(service) ?? null),
    set: (service, credential) => unlocked().then(() => void entries.set(service, credential)),
    confirm: async () => true,
    has: async (service) => entries.has(service),
    remove: async (service) => void entries.delete(service),
    names: async () => [...entries.keys()],
    biometryType: async () => null,
  };
  const newStore = () => createRecordStore({ storage, files: fileStore, credentials, atRestBaseKey });
  const store = newStore();
  const phone = {
    values,
    files,
    entries,
    locked: false,
    /** A test can hold up what is written under a name. */
    beforeWriting: async (_name: string) => {},
    store,
    records: store.of('me'),
    /** A new record store over the same memory is what the app has after a restart. */
    restart(account = 'me') {
      // Code that kept the former `store` goes on using that one; take it from `phone` after a
      // restart.
      phone.store = newStore();
      phone.records = phone.store.of(account);
      return phone.records;
    },
  };
  return phone;
}
