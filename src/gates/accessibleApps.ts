import { userIdFromToken } from '#/api/handoffSession';
import { parseJson } from '#/api/http';
import { type AccessibleApp, myApps } from '#/api/launcher';
import { onSessionLeft } from '#/api/sessionLeft';
import { ignoreFailure } from '#/base/inBackground';
import { createStore } from '#/base/store';
import { growingPauses } from '#/base/wait';
import { storage } from '#/platform/storage';

const KEY = 'kestrava_accessible_apps';

interface Known {
  /** Whose list this is. Older installs have kept it without her id. */
  userId: string | null;
  /** Null until a first list is known. */
  apps: readonly AccessibleApp[] | null;
  /** Why the last load failed. */
  error: string | null;
}

const known = createStore<Known>({ userId: null, apps: null, error: null });
let lastLoad = {};
const pauses = growingPauses(3000, 60_000);

const TEXTS = ['state', 'external_url', 'maintenance_message', 'maintenance_until'];

/** Leaves out entries without a key or a name, and members that should be texts and are not. */
const readList = (value: unknown): AccessibleApp[] | null =>
  Array.isArray(value)
    ? value
        .filter((app) => typeof app?.app_key === 'string' && typeof app.label === 'string')
        .map((app) => {
          const odd = TEXTS.filter((name) => typeof app[name] !== 'string');
          return { ...app, ...Object.fromEntries(odd.map((name) => [name, undefined])) };
        })
    : null;

async function readStored() {
  const value = parseJson((await storage.get(KEY).catch(() => null)) ?? '');
  const { userId = null, apps: list } = Array.isArray(value) ? { apps: value } : ((value ?? {}) as Partial<Known>);
  const apps = readList(list);
  if (apps) known.patch({ userId, apps });
}
// Read while the app starts, so that the launcher's first drawing has its tiles.
const stored = readStored();

onSessionLeft(() => {
  lastLoad = {};
  known.patch({ error: null });
});

/** Whether the list is the one of this session's user. */
export function isKnownFor(token: string): boolean {
  const { userId } = known.get();
  return userId === null || userId === userIdFromToken(token);
}

/** The sub-apps that the back end opens to the user: one list for the whole app, kept for the next start. */
export const accessibleApps = {
  get: known.get,
  subscribe: known.subscribe,
  async load(token: string) {
    const mine = {};
    lastLoad = mine;
    await stored;
    const userId = userIdFromToken(token);
    // Another user may have other sub-apps and other roles.
    if (!isKnownFor(token)) known.set({ userId, apps: null, error: null });
    try {
      const apps = readList((await myApps(token)).apps);
      if (!apps) throw new Error('The list of apps cannot be read.');
      if (lastLoad !== mine) return;
      known.set({ userId, apps, error: null });
      pauses.reset();
      await storage.set(KEY, JSON.stringify({ userId, apps })).catch(ignoreFailure);
    } catch (error) {
      if (lastLoad !== mine) return;
      known.patch({ error: (error as Error).message });
      // Without any list the launcher is empty, and would stay so: it is asked for until it comes.
      if (known.get().apps) return;
      void pauses.wait().then(() => {
        if (lastLoad === mine) void accessibleApps.load(token);
      });
    }
  },
};

export const currentAccessibleApps = () => known.get().apps;
