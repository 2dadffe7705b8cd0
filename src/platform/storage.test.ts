import type { Credential } from './credentials.types';

interface StoreOptions {
  id: string;
  encryptionKey?: string;
}

const mockFiles = new Set<string>();
jest.mock('./phoneFiles', () => ({
  documentFolder: () => 'documents',
  phoneFolder: () => ({ create() {} }),
  phoneFile: (_folder: object, name: string) => ({
    get exists() {
      return mockFiles.has(name);
    },
    write: () => void mockFiles.add(name),
    delete: () => void mockFiles.delete(name),
  }),
}));
beforeEach(() => mockFiles.clear());

/** A phone's disk and credential store. A store that is opened with another key loses its values, as MMKV's do. */
function createPhone() {
  const disk = new Map<string, { key: string; values: Map<string, string> }>();
  const entries = new Map<string, Credential>();
  const phone = { disk, entries, isLocked: false, start };

  const mmkv = {
    existsMMKV: (id: string) => disk.has(id),
    deleteMMKV: (id: string) => disk.delete(id),
    createMMKV({ id, encryptionKey: key = '' }: StoreOptions) {
      if (disk.get(id)?.key !== key) disk.set(id, { key, values: new Map() });
      const values = () => disk.get(id)?.values ?? new Map<string, string>();
      return {
        getString: (name: string) => values().get(name),
        set: (name: string, value: string) => void values().set(name, value),
        remove: (name: string) => values().delete(name),
        getAllKeys: () => [...values().keys()],
        clearAll: () => values().clear(),
      };
    },
  };
  const credentials = {
    async get(service: string) {
      if (phone.isLocked) throw new Error('locked');
      return entries.get(service) ?? null;
    },
    set: async (service: string, entry: Credential) => void entries.set(service, entry),
  };

  function start() {
    let module = {} as typeof import('./storage');
    jest.isolateModules(() => {
      jest.doMock('react-native-mmkv', () => mmkv);
      jest.doMock('./credentials', () => ({ credentials }));
      module = require('./storage');
    });
    return module.storage;
  }
  return phone;
}

test('values are encrypted with a key of 32 bytes that outlives a restart', async () => {
  const phone = createPhone();
  await phone.start().set('theme', 'Marisol');
  expect(await phone.start().get('theme')).toBe('Marisol');
  expect([...phone.disk.values()].map(({ key }) => key.length)).toEqual([32]);
});

test('the plain store of an older install moves, also when the first attempt was cut short', async () => {
  const phone = createPhone();
  phone.disk.set('kestrava', { key: '', values: new Map([['caveo_search_history', '07700 900123']]) });
  phone.isLocked = true;
  await expect(phone.start().get('caveo_search_history')).rejects.toThrow();
  phone.isLocked = false;
  expect(await phone.start().get('caveo_search_history')).toBe('07700 900123');
  expect([...phone.disk.keys()]).toEqual(['kestrava.encrypted']);
});

test('while the key cannot be read nothing is written over; once it can, the same session goes on', async () => {
  const phone = createPhone();
  await phone.start().set('theme', 'Marisol');
  phone.isLocked = true;
  const storage = phone.start();
  await expect(storage.set('theme', 'other')).rejects.toThrow();
  await expect(storage.get('theme')).rejects.toThrow();
  phone.isLocked = false;
  expect(await storage.get('theme')).toBe('Marisol');
});

test('a store whose key is gone for good begins anew, but not the first time that the phone names none', async () => {
  const phone = createPhone();
  await phone.start().set('theme', 'Marisol');
  const entries = [...phone.entries];
  phone.entries.clear();
  let storage = phone.start();
  await expect(storage.get('theme')).rejects.toThrow();
  await expect(storage.get('theme')).rejects.toThrow();
  for (const [service, entry] of entries) phone.entries.set(service, entry);
  expect(await storage.get('theme')).toBe('Marisol');

  phone.entries.clear();
  storage = phone.start();
  expect(await storage.get('theme')).toBeNull();
  await storage.set('theme', 'new');
  expect(await phone.start().get('theme')).toBe('new');
});
