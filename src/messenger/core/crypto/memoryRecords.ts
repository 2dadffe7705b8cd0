import type { RecordStore } from '../recordStore';

/** A record store for tests: what was written is there as text, and writing or reading can be made to fail. */
export function memoryRecords() {
  const stored = new Map<string, string>();
  const broken = { writing: false, reading: false };
  const save = async (name: string, value: unknown) => {
    if (broken.writing) throw new Error('disk full');
    stored.set(name, JSON.stringify(value));
  };
  const load = async <Value>(name: string): Promise<Value | null> => {
    if (broken.reading) throw new Error('locked');
    return JSON.parse(stored.get(name) ?? 'null');
  };
  const records: RecordStore = {
    savePlain: save,
    loadPlain: load,
    saveSecure: save,
    loadSecure: load,
    setStorageAccount: () => {},
    purgeLegacySecure: async () => {},
    initReadReceiptDefault: async () => {},
  };
  return { ...records, stored, broken };
}
