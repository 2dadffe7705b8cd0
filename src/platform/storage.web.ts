import { createStore, del, getMany, keys, set } from 'idb-keyval';
import type { KeyValueStore } from './storage.types';

const store = createStore('kestrava', 'values');

/** Reads that are asked for together share one transaction: a start reads hundreds of records. */
let together: { keys: string[]; values: Promise<(string | undefined)[]> } | null = null;

function startReading() {
  const asked: string[] = [];
  const values = Promise.resolve().then(() => {
    together = null;
    return getMany<string>(asked, store);
  });
  return { keys: asked, values };
}

export const storage: KeyValueStore = {
  async get(key) {
    together ??= startReading();
    const place = together.keys.push(key) - 1;
    return (await together.values)[place] ?? null;
  },
  set: (key, value) => set(key, value, store),
  remove: (key) => del(key, store),
  names: () => keys<string>(store),
  async compact() {},
};
