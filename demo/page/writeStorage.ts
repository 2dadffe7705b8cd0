/** Values by their keys, by the name of the browser's database and of the store in it: `"database store"`. */
export type PhoneStorage = Record<string, Record<string, unknown>>;

/** Writes into the page's own databases. It runs in the page, and therefore uses nothing from outside of itself. */
export async function writeStorage(storage: PhoneStorage): Promise<void> {
  // All begin at once: a page that starts meanwhile waits for what is written.
  await Promise.all(
    Object.entries(storage).map(
      ([place, values]) =>
        new Promise<void>((resolve) => {
          const [database = '', store = ''] = place.split(' ');
          const open = indexedDB.open(database);
          open.onupgradeneeded = () => open.result.createObjectStore(store);
          open.onsuccess = () => {
            const write = open.result.transaction(store, 'readwrite');
            for (const [key, value] of Object.entries(values)) write.objectStore(store).put(value, key);
            write.oncomplete = () => {
              open.result.close();
              resolve();
            };
          };
        }),
    ),
  );
}
