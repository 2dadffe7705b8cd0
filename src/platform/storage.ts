import { createMMKV } from 'react-native-mmkv';
import type { KeyValueStore } from './storage.types';

const store = createMMKV({ id: 'kestrava' });

export const storage: KeyValueStore = {
  get: async (key) => store.getString(key) ?? null,
  set: async (key, value) => store.set(key, value),
  remove: async (key) => {
    store.remove(key);
  },
  keys: async () => store.getAllKeys(),
};
