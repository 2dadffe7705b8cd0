import { createMMKV, deleteMMKV, existsMMKV, type MMKV } from 'react-native-mmkv';
import { credentials } from './credentials';
import { bytesToHex, randomBytes } from './crypto';
import { isEntryLost } from './lostKeys';
import type { KeyValueStore } from './storage.types';

const STORE = 'kestrava.encrypted';
/** The store of installs before version 5.9, in plain text. */
const PLAIN_STORE = 'kestrava';
const KEY_SERVICE = 'caveo_storage_key';

/** Fails while the phone keeps the key locked: opened with another key, the store would lose what it holds. */
async function readKey(): Promise<string> {
  const entry = await credentials.get(KEY_SERVICE);
  if (entry) return entry.password;
  if (existsMMKV(STORE)) {
    // The credential store may also name no entry where the next start finds it: everything would be lost for nothing.
    if (!isEntryLost(KEY_SERVICE)) throw new Error('The key of the store is missing');
    deleteMMKV(STORE);
  }
  const key = bytesToHex(randomBytes(16));
  await credentials.set(KEY_SERVICE, { username: 'storage', password: key });
  return key;
}

async function openStore(): Promise<MMKV> {
  const encryptionKey = await readKey();
  const store = createMMKV({ id: STORE, encryptionKey, encryptionType: 'AES-256' });
  // Copied and then deleted, so that an interruption loses nothing; encrypting in place could not be told from done.
  if (existsMMKV(PLAIN_STORE)) {
    const plain = createMMKV({ id: PLAIN_STORE });
    for (const key of plain.getAllKeys()) store.set(key, plain.getString(key) ?? '');
    plain.clearAll();
    deleteMMKV(PLAIN_STORE);
  }
  return store;
}

let opening: Promise<MMKV> | null = null;

function open(): Promise<MMKV> {
  opening ??= openStore().catch((error) => {
    opening = null;
    throw error;
  });
  return opening;
}

export const storage: KeyValueStore = {
  get: async (key) => (await open()).getString(key) ?? null,
  set: async (key, value) => (await open()).set(key, value),
  remove: async (key) => {
    (await open()).remove(key);
  },
  names: async () => (await open()).getAllKeys(),
  compact: async () => (await open()).trim(),
};
