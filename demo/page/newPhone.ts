import { type PhoneStorage, writeStorage } from './writeStorage.ts';

// Empties this phone and makes it the one that the address names, unless it is that one already; then the app starts.

const KEY = 'demo phone';

async function empty() {
  localStorage.clear();
  sessionStorage.clear();
  const databases = await indexedDB.databases();
  await Promise.all(
    databases.map(
      ({ name = '' }) =>
        new Promise((resolve) => {
          const deletion = indexedDB.deleteDatabase(name);
          deletion.onsuccess = resolve;
          deletion.onerror = resolve;
        }),
    ),
  );
}

async function prepare() {
  if (localStorage.getItem(KEY) === location.search) return;
  await empty();
  const answer = await fetch(`/demo/storage${location.search}`);
  if (!answer.ok) throw new Error(await answer.text());
  await writeStorage((await answer.json()) as PhoneStorage);
  localStorage.setItem(KEY, location.search);
}

prepare().then(
  () => location.replace('/'),
  (error) => {
    document.body.textContent = String(error);
  },
);
