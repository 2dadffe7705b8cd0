import type { Credential, CredentialStore } from '#/platform/credentials.types';
import type { KeyValueStore } from '#/platform/storage.types';
import { createRecordStore } from './recordStore';

/** The memory of one phone, for tests with several of them. */
export function createTestPhone({ atRestBaseKey = null as string | null } = {}) {
  const values = new Map<string, string>();
  const entries = new Map<string, Credential>();

  const storage: KeyValueStore = {
    get: async (key) => values.get(key) ?? null,
    set: async (key, value) => void values.set(key, value),
    remove: async (key) => void values.delete(key),
    keys: async () => [...values.keys()],
  };
  const unlocked = async () => {
    if (phone.locked) throw new Error('The credential store is locked');
  };
  const credentials: CredentialStore = {
    get: (service) => unlocked().then(() => entries.get(service) ?? null),
    set: (service, credential) => unlocked().then(() => void entries.set(service, credential)),
    has: async (service) => entries.has(service),
    remove: async (service) => void entries.delete(service),
    biometryType: async () => null,
  };
  /** A new record store over the same memory is what the app has after a restart. */
  const restart = () => createRecordStore({ storage, credentials, atRestBaseKey });
  const phone = { values, entries, restart, records: restart(), locked: false };
  return phone;
}
