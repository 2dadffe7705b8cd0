import { createStore, del, get, keys, set } from 'idb-keyval';
import type { Credential, CredentialStore } from './credentials.types';
import { phone } from './phone.web';

type Entry = Credential & { biometric: boolean };

const store = createStore('kestrava-credentials', 'entries');

/** A browser has no secure store; its own database takes the part, for development and tests. */
export const credentials: CredentialStore = {
  async get(service) {
    const entry = await get<Entry>(service, store);
    if (!entry) return null;
    if (entry.biometric && phone.biometrics !== 'pass') return null;
    return { username: entry.username, password: entry.password };
  },
  async set(service, credential, prompt) {
    if (prompt && phone.biometrics === 'none') throw new Error('No biometric check is enrolled');
    await set(service, { ...credential, biometric: prompt !== undefined }, store);
  },
  confirm: async () => phone.biometrics === 'pass',
  has: async (service) => (await get(service, store)) !== undefined,
  remove: (service) => del(service, store),
  names: () => keys<string>(store),
  biometryType: async () => (phone.biometrics === 'none' ? null : 'Fingerprint'),
};
