import { createStore, del, get, keys, set } from 'idb-keyval';
import type { FileStore } from './fileStore.types';

const store = createStore('kestrava-files', 'files');

export const fileStore: FileStore = {
  read: async (name) => (await get<Uint8Array>(name, store)) ?? null,
  write: (name, bytes) => set(name, bytes, store),
  remove: (name) => del(name, store),
  names: () => keys<string>(store),
};
