/*
 * Runs the app's session, account and outcome code against a local test server and a phone held in
 * memory, and checks which stored names survive each way of leaving. `fill` stocks the phone and
 * notes who owns the names, a case starts the app and ends the stay, and `left` is compared with
 * what `of` expects, often again after another start. The phone's storage lives outside the app's
 * modules, so a restart loads them anew on the same data. The tests share one server, which `fill`
 * resets first.
 */
import { posix } from 'node:path';
import { wait } from '#/base/wait';
import { CACHE, FILES, type Owner, type Rows, SECRETS, VALUES } from '#/platform/kept';
import { hashOfId } from '#/platform/sweep';
import { oneOfEach } from '#/testing/oneOfEach';
import { until } from '#/testing/until';
import { startForTest, type TestServer } from '../../standin/testing.ts';

let standIn: TestServer;
const running: (() => void)[] = [];
beforeAll(async () => {
  standIn = await startForTest();
  // Set before `start` loads the app's modules, because the client takes its base address once,
  // while it is being loaded.
  process.env.EXPO_PUBLIC_API_URL = standIn.server.url;
});
afterEach(() => {
  // `splice(0)` empties the list as it hands out the stop functions, so none is called again after
  // a later test.
  for (const stop of running.splice(0)) stop();
});
afterAll(() => standIn.server.close());

const rule = (rules: object) => standIn.ask('POST', '/control/rules', rules);

/** What the phone's libraries keep. It outlives the app. */
function createPhone() {
  const values = new Map<string, string>();
  const secrets = new Map<string, { username: string; password: string }>();
  const files = new Set<string>();
  // The allowance of the app that is running. Each start puts its own object here, and the
  // closures of that start hold on to the same object.
  let life = { writesLeft: 0 };

  /** Ends the app that runs, which then changes nothing any more, here or at the back end, and starts it anew. */
  async function start() {
    // The former app shares this object, so all its later writes and requests fail from here on,
    // even those of promises that are still pending.
    life.writesLeft = 0;
    const own = { writesLeft: Number.POSITIVE_INFINITY };
    life = own;
    const write = (change: () => void) => {
      // Counted down before the check: an allowance of 2 lets two changes through and drops the
      // third without an error. Infinity stays infinite, so an app runs unhindered until
      // `endAfter` is called.
      own.writesLeft -= 1;
      if (own.writesLeft >= 0) change();
    };
    const entry = (path: string) => {
      // Files are a flat set of paths, so a folder exists just as long as some path begins with
      // its own and a slash.
      const inside = () => [...files].filter((file) => file.startsWith(`${path}/`));
      return {
        path,
        name: posix.basename(path),
        get exists() {
          return files.has(path) || inside().length > 0;
        },
        list: () => inside().map(entry),
        // Deleting a folder with all it holds counts as one change, so the app cannot end halfway
        // through it.
        delete: () => write(() => [path, ...inside()].forEach((file) => void files.delete(file))),
      };
    };
    const at = (folder: { path: string }, ...rest: string[]) => entry(posix.join(folder.path, ...rest));

    // Gives the new app fresh module state, such as the client's session. The mocks below must be
    // in place before the `require` calls, and `doMock` is not hoisted, so they can use the
    // variables of this start.
    jest.resetModules();
    jest.doMock('react-native-mmkv', () => ({
      existsMMKV: (id: string) => id === 'kestrava.encrypted',
      createMMKV: () => ({
        getString: (name: string) => values.get(name),
        set: (name: string, value: string) => write(() => values.set(name, value)),
        remove: (name: string) => write(() => values.delete(name)),
        getAllKeys: () => [...values.keys()],
        trim() {},
      }),
    }));
    jest.doMock('react-native-keychain', () => ({
      async getGenericPassword({ service = '' }) {
        // A locked store throws, while a missing entry answers false. The app has to keep these
        // apart, or it would take a locked phone for one that is signed out.
        if (phone.isLocked) throw new Error('locked');
        return secrets.get(service) ?? false;
      },
      async setGenericPassword(username: string, password: string, { service = '' }) {
        write(() => secrets.set(service, { username, password }));
        return { service };
      },
      hasGenericPassword: async ({ service = '' }) => secrets.has(service),
      resetGenericPassword: async ({ service = '' }) => write(() => secrets.delete(service)),
      getAllGenericPasswordServices: async () => [...secrets.keys()],
    }));
    jest.doMock('#/platform/phoneFiles', () => ({
      cacheFolder: () => entry('/cache'),
      documentFolder: () => entry('/files'),
      phoneFolder: at,
      phoneFile: at,
    }));
    jest.doMock('#/platform/fetch', () => ({
      fetchUncached: async (url: string, request: RequestInit) => {
        // An app that has ended must not reach the back end either, or a sign-out cut short could
        // still finish there.
        if (own.writesLeft <= 0) throw new Error('The app has ended.');
        return fetch(url, request);
      },
    }));
    const { createSession } = require('./session') as typeof import('./session');
    const session = createSession();
    running.push(session.start());
    await until(() => !session.get().isLoading);
    return {
      session,
      ...(require('./account') as typeof import('./account')),
      ...(require('./outcome') as typeof import('./outcome')),
      /** The phone is switched off after that many more changes of what it keeps. */
      endAfter(writes: number) {
        own.writesLeft = writes;
      },
      hasEnded: () => own.writesLeft <= 0,
    };
  }

  const phone = { values, secrets, files, isLocked: false, start };
  return phone;
}

type App = Awaited<ReturnType<ReturnType<typeof createPhone>['start']>>;

/** A phone with one of each value of the list, of Marisol, who is signed in, and with what Noor may find again. */
async function fill() {
  await standIn.ask('POST', '/control/reset');
  const { accessToken, refreshToken, user } = await standIn.signIn('marisol');
  const phone = createPhone();
  const owners = new Map<string, Owner | 'noor'>();

  // The order of the three steps matters: a later owner replaces an earlier one of the same name,
  // so a name without an id ends up as Marisol's. Noor's session entries are left out, since she
  // is not signed in.
  const put = (rows: Rows, place: string, store: (name: string) => void) => {
    for (const [name, owner] of oneOfEach(rows, 'u-noor'))
      if (owner !== 'session') owners.set(`${place} ${name}`, 'noor');
    // A library's own.
    owners.set(`${place} of-a-library`, 'phone');
    // Names without an id are the same for both.
    for (const [name, owner] of oneOfEach(rows, user.id)) owners.set(`${place} ${name}`, owner);
    // Cuts the place and the space off again: "value caveo_user" is stored as "caveo_user".
    for (const name of owners.keys()) if (name.startsWith(place)) store(name.slice(place.length + 1));
  };
  put(VALUES, 'value', (name) => phone.values.set(name, 'x'));
  put(SECRETS, 'secret', (name) => phone.secrets.set(name, { username: '', password: 'x' }));
  put(FILES, 'file', (name) => phone.files.add(`/files/messenger/${name}`));
  put(CACHE, 'cache', (name) => phone.files.add(`/cache/${name}`));
  // Set after the filling, so that a start finds a real user and tokens that the server has
  // issued, and not "x".
  phone.values.set('caveo_user', JSON.stringify(user));
  phone.secrets.set('caveo_session', { username: '', password: accessToken });
  phone.secrets.set('caveo_refresh', { username: '', password: refreshToken });
  // What the libraries themselves keep beside the messenger's files, and what web sites have stored.
  phone.files.add('/files/mmkv/kestrava.encrypted');
  // This path has no owner, so `of` never expects it: it has to be gone after the next start.
  phone.files.add('/app_webview/Cookies');

  // Turns stored names back into the form that the owners are listed in, so "/cache/a" becomes
  // "cache a". The library's file under "/files/mmkv" fits neither replacement and keeps its path,
  // which is why `of` adds it as it is.
  const left = () =>
    [
      ...[...phone.values.keys()].map((name) => `value ${name}`),
      ...[...phone.secrets.keys()].map((name) => `secret ${name}`),
      ...[...phone.files].map((path) => path.replace('/files/messenger/', 'file ').replace('/cache/', 'cache ')),
    ].sort();
  const of = (...kept: (Owner | 'noor')[]) =>
    [...owners]
      .flatMap(([name, owner]) => (kept.includes(owner) ? [name] : []))
      .concat('/files/mmkv/kestrava.encrypted')
      .sort();
  return { phone, left, of };
}

type Filled = Awaited<ReturnType<typeof fill>>;

/**
 * The client acts on this code before it looks at the status, so it reports the session as over
 * without trying to renew the token.
 */
const ENDED = { status: 403, body: { error: { code: 'SESSION_INVALID', message: 'Signed out.' } } };
/**
 * The call is made for its side effect, the client's report that the session has ended, so its
 * failure is swallowed.
 */
const lookAtAccount = ({ session, getMe }: App) => getMe(session.get().token ?? '').catch(() => null);
const deleteAccount = async ({ session, settle, deleteAccount: change }: App) =>
  (await settle(change(session.get().token ?? '', session.get().user?.id ?? ''))).end;

const SIGNED_OUT = ['phone', 'account', 'messages', 'noor'] as const;
const DELETED = ['phone', 'noor'] as const;

test.each<[string, readonly (Owner | 'noor')[], (phone: Filled['phone']) => Promise<unknown>]>([
  [
    'signs out',
    SIGNED_OUT,
    async ({ start }) => {
      const { session } = await start();
      await session.actions.logout(session.get().token);
    },
  ],
  [
    'signs out on a dead line, and the app is ended',
    SIGNED_OUT,
    async ({ start }) => {
      const { session } = await start();
      // The answer takes 1500 ms and the case waits 200, so the first comparison needs the phone
      // to be cleared before the back end has answered.
      await rule({ path: '*', delayMs: 1500 });
      void session.actions.logout(session.get().token);
      await wait(200);
    },
  ],
  [
    'is signed out from another phone',
    SIGNED_OUT,
    async ({ start }) => {
      const app = await start();
      await rule({ path: '/users/me', ...ENDED });
      await lookAtAccount(app);
      await until(() => app.session.get().token === null);
      await app.session.actions.logout(app.session.get().token);
    },
  ],
  [
    'was signed out from another phone while the app was closed',
    SIGNED_OUT,
    async ({ start }) => {
      await rule({ path: '/users/me', ...ENDED });
      await start();
    },
  ],
  [
    'is refused at the start',
    SIGNED_OUT,
    async ({ start }) => {
      // Without the code SESSION_INVALID the client merely throws, and a 403 does not make it
      // renew the token. The start has to draw the conclusion from the refusal itself.
      await rule({ path: '/users/me', status: 403, body: { error: { message: 'Closed.' } } });
      await start();
    },
  ],
  [
    'deletes her account',
    DELETED,
    async ({ start }) => {
      const app = await start();
      expect(await deleteAccount(app)).toBe('done');
      await app.session.actions.logout(app.session.get().token);
    },
  ],
  [
    'deletes her account, and the answer gets lost',
    DELETED,
    async ({ start }) => {
      const app = await start();
      await rule({ path: '/users/me', method: 'DELETE', drop: 'answer' });
      // Still expected to be done: with the answer lost, the change has to find out that the
      // account is gone.
      expect(await deleteAccount(app)).toBe('done');
      await app.session.actions.logout(app.session.get().token);
    },
  ],
  [
    'deletes her account, and the messenger knows her by another id',
    DELETED,
    async ({ start, values, files }) => {
      const app = await start();
      // The names with m-7 have no owner in the list, so one that stays fails the comparison. The
      // file bears only the hash of that id, so it cannot be found by searching for the id.
      values.set('messagesUser', 'm-7').set('sec:m-7:people', 'x').set('crypto.deviceId.m-7', 'x');
      files.add(`/files/messenger/${hashOfId('m-7')}-photo`);
      await deleteAccount(app);
      await app.session.actions.logout(app.session.get().token);
    },
  ],
  [
    'has deleted her account on another phone',
    SIGNED_OUT,
    async ({ start }) => {
      // The deletion is made past this phone, which sees no more than a session that has ended. It
      // therefore keeps what a sign-out keeps, her messages included.
      await (await standIn.as('marisol'))('DELETE', '/users/me');
      await start();
    },
  ],
  [
    'has wiped her messages, and the app was ended at once',
    ['phone', 'session', 'account', 'noor'],
    async ({ start, values }) => {
      // The mark of a wipe that was begun. The start has to finish it: the messages go, while
      // session and account stay.
      values.set('wipeUnfinished.u-marisol', 'true');
      await start();
    },
  ],
  [
    'was refused the deletion, and signs out',
    SIGNED_OUT,
    async ({ start }) => {
      const app = await start();
      await rule({ path: '/users/me', method: 'DELETE', status: 409, body: { error: { message: 'Not now.' } } });
      expect(await deleteAccount(app)).toBe('refused');
      await app.session.actions.logout(app.session.get().token);
    },
  ],
  [
    'asked for a deletion that never arrived, and signs out',
    SIGNED_OUT,
    async ({ start }) => {
      const app = await start();
      await rule({ path: '/users/me', method: 'DELETE', drop: true });
      expect(await deleteAccount(app)).toBe('unknown');
      await app.session.actions.logout(app.session.get().token);
    },
  ],
  [
    'asked for a deletion that never arrived, and does so again once another phone has signed her out',
    SIGNED_OUT,
    async ({ start }) => {
      const app = await start();
      const make = app.createAttempts();
      const { token, user } = app.session.get();
      const change = () => make(app.deleteAccount(token ?? '', user?.id ?? ''));
      await rule({ path: '/users/me', method: 'DELETE', status: 503, times: 1 });
      expect(await change()).toMatchObject({ end: 'unknown' });
      // The later `status` replaces the 403 of `ENDED`. Even as a 401 the code comes first, so no
      // renewal is tried.
      await rule({ path: '/users/me', ...ENDED, status: 401 });
      // A session that has ended proves nothing about the account. If this counted as done,
      // messages that a sign-out keeps would be deleted.
      expect((await change()).end).not.toBe('done');
      await until(() => app.session.get().token === null);
      // The session's own token is null by now, so the one read at the beginning is passed.
      await app.session.actions.logout(token);
    },
  ],
])('when a member %s, only what may stay is left', async (_, kept, end) => {
  const { phone, left, of } = await fill();
  await end(phone);
  // Some of it has to wait for the next start: web pages may be open, and the messenger may still be writing.
  const later = /kestrava_push_token_stale|deletion|app_webview/;
  expect(left().filter((name) => !later.test(name))).toEqual(of(...kept));
  if (kept.includes('session')) return;
  // The next start must meet a back end that answers normally, not the failure that the case has
  // set up.
  await standIn.ask('DELETE', '/control/rules');
  await phone.start();
  // Now marks of a deletion and the data of web pages have to be gone as well.
  expect(left().filter((name) => !name.includes('kestrava_push_token_stale'))).toEqual(of(...kept));
});

// The steps are changes of the phone's storage, counted from the call of `endAfter`. A sign-out
// has to make at least as many as the largest number here, or the wait for the end runs out.
test.each([2, 3, 8, 15])(
  'a sign-out that was cut short after %i steps is finished by the next start',
  async (steps) => {
    const { phone, left, of } = await fill();
    const app = await phone.start();
    app.endAfter(steps);
    // Not awaited, since the app is to end in the middle of it.
    void app.session.actions.logout(app.session.get().token);
    await until(app.hasEnded);
    expect((await phone.start()).session.get().token).toBeNull();
    expect(left().filter((name) => !name.includes('kestrava_push_token_stale'))).toEqual(of(...SIGNED_OUT));
  },
);

test('with the last account that has messages here, the key that sealed them goes', async () => {
  const { phone } = await fill();
  // Takes away what belongs to others, so that Marisol's is the last account with messages. A map
  // and a set both have `keys` and `delete`, so one loop serves the two.
  for (const names of [phone.values, phone.files]) {
    for (const name of names.keys()) if (/u-noor|3f0b9224912eb4e6|library/.test(name)) names.delete(name);
  }
  const app = await phone.start();
  await deleteAccount(app);
  await app.session.actions.logout(app.session.get().token);
  // The key outlasts the deletion and goes with the next start, when the former app can no longer
  // write anything.
  expect(phone.secrets.has('messages.datakey.v1')).toBe(true);
  await phone.start();
  expect(phone.secrets.has('messages.datakey.v1')).toBe(false);
});

test('a phone that is locked loses nothing, and is signed in again once it can be read', async () => {
  const { phone, left, of } = await fill();
  phone.isLocked = true;
  // No token can be read, so the app shows nobody signed in, but it must not clear up as if she
  // had signed out.
  expect((await phone.start()).session.get().token).toBeNull();
  phone.isLocked = false;
  expect((await phone.start()).session.get().token).not.toBeNull();
  // The session is expected on top of what a sign-out keeps, so a clean-up during the locked start
  // would show here.
  expect(left().filter((name) => !name.includes('app_webview'))).toEqual(of(...SIGNED_OUT, 'session'));
});
