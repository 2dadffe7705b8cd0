import { createStore, del, get, keys, set } from 'idb-keyval';
import type { KeyValueStore } from './storage.types';

const store = createStore('kestrava', 'values');

export const storage: KeyValueStore = {
  get: async (key) => (await get<string>(key, store)) ?? null,
  set: (key, value) => set(key, value, store),
  remove: (key) => del(key, store),
  keys: () => keys<string>(store),
};
