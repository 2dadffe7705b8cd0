import { wait } from '#/base/wait';
import { until } from '#/testing/until';
import { startForTest, type TestServer } from '../../standin/testing.ts';
import type { SignedInDevice } from './devices';
import type { createSession } from './session';

type Session = ReturnType<typeof createSession>;
type App = Awaited<ReturnType<typeof startApp>>;

let standIn: TestServer;
const running: (() => void)[] = [];

beforeAll(async () => {
  standIn = await startForTest();
  process.env.EXPO_PUBLIC_API_URL = standIn.server.url;
});
afterAll(() => standIn.server.close());
beforeEach(() => standIn.ask('POST', '/control/reset'));
afterEach(() => {
  for (const stop of running.splice(0)) stop();
});

/** A phone with nothing stored; `restart` starts the app again on the same phone. */
async function startApp() {
  jest.resetModules();
  jest.doMock('#/platform/native/deviceInfo', () => ({ deviceInfo: { deviceId: 'phone-1', label: 'Test phone' } }));
  const modules = {
    ...(require('./session') as typeof import('./session')),
    ...(require('./client') as typeof import('./client')),
    ...(require('./tokenStore') as typeof import('./tokenStore')),
    ...(require('#/platform/storage') as typeof import('#/platform/storage')),
  };
  const restart = async () => {
    for (const stop of running.splice(0)) stop();
    const session = modules.createSession();
    running.push(session.start());
    await until(() => !session.get().isLoading);
    return session;
  };
  return { ...modules, restart, session: await restart() };
}

const signIn = (session: Session) => session.actions.login('marisol@example.com', 'kestrava-demo');
const rule = (rules: object) => standIn.ask('POST', '/control/rules', rules);
const expireTokens = () => standIn.ask('POST', '/control/expire-tokens', { username: 'marisol' });

async function callsOf(method: string, path: string) {
  const { body } = await standIn.ask('GET', '/control/requests');
  return body.filter((call: { method: string; path: string }) => call.method === method && call.path === path);
}

const getMe = ({ apiRequest, session }: Pick<App, 'apiRequest' | 'session'>) =>
  apiRequest<{ id: string }>('/users/me', { token: session.get().token });

test('a signed-in user is still signed in after a restart, without the password', async () => {
  const app = await startApp();
  await signIn(app.session);
  expect(app.session.get()).toMatchObject({ user: { workingName: 'Marisol' }, isLoading: false });
  expect(app.session.actions.getBackupPassword()).toBe('kestrava-demo');

  const again = await app.restart();
  expect(again.get()).toMatchObject({ token: expect.any(String), user: { workingName: 'Marisol' } });
  expect(again.actions.getBackupPassword()).toBeNull();
  const devices = await app.apiRequest<{ devices: SignedInDevice[] }>('/devices', { token: again.get().token });
  expect(devices.devices.find(({ isCurrent }) => isCurrent)).toMatchObject({ label: 'Test phone' });
});

test('three calls that meet an expired token at once cause one refresh', async () => {
  const app = await startApp();
  await signIn(app.session);
  await expireTokens();
  const answers = await Promise.all([getMe(app), getMe(app), getMe(app)]);
  expect(answers.map(({ id }) => id)).toEqual(['u-marisol', 'u-marisol', 'u-marisol']);
  expect(await callsOf('POST', '/auth/refresh')).toHaveLength(1);
  expect(await app.getToken()).toBe(app.session.get().token);
});

test.each([
  ['no connection', { drop: true }],
  ['a server that is down', { status: 503 }],
  ['an answer that breaks off', { status: 200, body: '{"accessToken":"ey' }],
  ['a limit on calls', { status: 429, body: { error: { code: 'TOO_MANY' } } }],
  ["a hotel's page", { status: 403, body: '<html>Please accept our terms</html>' }],
  ["a gateway's 404", { status: 404, body: { error: { code: 404, message: 'Not Found' } } }],
])('a refresh that meets %s keeps the session', async (_, outcome) => {
  const app = await startApp();
  await signIn(app.session);
  await expireTokens();
  await rule({ path: '/auth/refresh', times: 1, ...outcome });
  await expect(getMe(app)).rejects.toMatchObject({ name: 'ApiError', status: 0 });
  expect(app.session.get().token).not.toBeNull();
  await expect(getMe(app)).resolves.toMatchObject({ id: 'u-marisol' });
});

test.each([
  ['a refused refresh', { path: '/auth/refresh', status: 401 }],
  ['a refresh refused in few words', { path: '/auth/refresh', status: 401, body: { error: {} } }],
  ['a refresh without a token', { path: '/auth/refresh', status: 200, body: {} }],
  ['a forbidden refresh', { path: '/auth/refresh', status: 403, body: { error: { code: 'REVOKED' } } }],
  ['an empty refresh', { path: '/auth/refresh', status: 204 }],
  [
    'a session that the server has ended',
    { path: '/users/me', status: 403, body: { error: { code: 'SESSION_INVALID' } } },
  ],
])('%s signs out and leaves nothing behind', async (_, refusal) => {
  const app = await startApp();
  await signIn(app.session);
  await expireTokens();
  await rule(refusal);
  await expect(getMe(app)).rejects.toMatchObject({ name: 'ApiError' });
  await until(async () => (await app.storage.get('caveo_user')) === null);
  expect(app.session.get()).toMatchObject({ token: null, user: null });
  expect(await app.getToken()).toBeNull();
  expect(await app.getRefreshToken()).toBeNull();
});

test('a refresh answer of an earlier session does not come back into the next', async () => {
  const app = await startApp();
  await signIn(app.session);
  await expireTokens();
  await rule({ path: '/auth/refresh', delayMs: 300, times: 1 });
  const late = getMe(app).catch((error) => error);
  await until(async () => (await callsOf('POST', '/auth/refresh')).length === 1);
  await app.session.actions.logout(app.session.get().token);
  await app.session.actions.login('noor@example.com', 'kestrava-demo');
  const { token } = app.session.get();
  await late;
  expect(app.session.get()).toMatchObject({ token, user: { workingName: 'Noor' } });
  expect(await app.getToken()).toBe(token);
});

test('a call with a token of an earlier session does not end the next one', async () => {
  const app = await startApp();
  await signIn(app.session);
  const { token: old } = app.session.get();
  await app.session.actions.logout(app.session.get().token);
  await app.session.actions.login('noor@example.com', 'kestrava-demo');
  await expect(app.apiRequest('/users/me', { token: old })).rejects.toMatchObject({ code: 'SESSION_INVALID' });
  expect(app.session.get()).toMatchObject({ user: { workingName: 'Noor' } });
  await expect(getMe(app)).resolves.toMatchObject({ id: 'u-noor' });
});

test('an answer to what an earlier user has done changes nothing for the next one', async () => {
  const app = await startApp();
  await signIn(app.session);
  const old = app.session.get().token ?? '';
  await app.session.actions.logout(app.session.get().token);
  await app.session.actions.login('noor@example.com', 'kestrava-demo');
  const { notePasswordChanged, updateCachedUser, getBackupPassword, logout } = app.session.actions;
  notePasswordChanged(old, 'the password of another');
  await updateCachedUser(old, { workingName: 'Mari' });
  await logout(old);
  expect(getBackupPassword()).toBe('kestrava-demo');
  expect(app.session.get()).toMatchObject({ user: { workingName: 'Noor' }, passwordChangedAt: 0 });
  notePasswordChanged(app.session.get().token ?? '', 'new');
  expect(getBackupPassword()).toBe('new');
});

test('a call that still carries an old token follows it through every renewal', async () => {
  const app = await startApp();
  await signIn(app.session);
  const { token } = app.session.get();
  await expireTokens();
  await getMe(app);
  await expireTokens();
  await expect(app.apiRequest('/users/me', { token })).resolves.toMatchObject({ id: 'u-marisol' });
  expect(await callsOf('POST', '/auth/refresh')).toHaveLength(2);
});

test('a call that is refused whatever its token renews the session once, and again only for a hold', async () => {
  const app = await startApp();
  await signIn(app.session);
  await rule({ path: '/alarms/current', status: 401 });
  const ask = (isHeldFor = false) =>
    app.apiRequest('/alarms/current', { token: app.session.get().token, isHeldFor }).catch((error) => error);
  for (let times = 0; times < 3; times += 1) expect(await ask()).toMatchObject({ status: 401 });
  expect(await callsOf('POST', '/auth/refresh')).toHaveLength(1);
  await ask(true);
  expect(await callsOf('POST', '/auth/refresh')).toHaveLength(2);

  await standIn.ask('DELETE', '/control/rules');
  await ask();
  await expireTokens();
  expect(await ask()).toEqual({ alarm: null });
});

test('a credential store that cannot be read for a moment ends no session', async () => {
  const app = await startApp();
  await signIn(app.session);
  await expireTokens();
  const { credentials } = require('#/platform/credentials') as typeof import('#/platform/credentials');
  jest.spyOn(credentials, 'get').mockRejectedValueOnce(new Error('locked'));
  await expect(getMe(app)).rejects.toMatchObject({ status: 0 });
  await expect(getMe(app)).resolves.toMatchObject({ id: 'u-marisol' });
});

test('a credential store that hangs holds up no call, such as an alarm', async () => {
  const app = await startApp();
  await signIn(app.session);
  await expireTokens();
  const { credentials } = require('#/platform/credentials') as typeof import('#/platform/credentials');
  jest.spyOn(credentials, 'set').mockReturnValue(new Promise(() => {}));
  await expect(getMe(app)).resolves.toMatchObject({ id: 'u-marisol' });
}, 15_000);

test('entries whose keys the phone can no longer use do not shut out who signs in anew', async () => {
  const app = await startApp();
  const { credentials } = require('#/platform/credentials') as typeof import('#/platform/credentials');
  const { has, set } = credentials;
  const PIN = 'caveo_pin_u-marisol';
  for (const name of [PIN, 'caveo_session'] as const) await set(name, { username: '', password: 'old' });
  const checkFree = async (name: Parameters<typeof has>[0]) => {
    if (await has(name)) throw new Error('Keystore operation failed');
  };
  jest.spyOn(credentials, 'get').mockImplementation((name) => checkFree(name).then(() => null));
  jest.spyOn(credentials, 'set').mockImplementation((name, entry) => checkFree(name).then(() => set(name, entry)));
  await signIn(app.session);
  jest.restoreAllMocks();
  expect([await has(PIN), await app.getToken()]).toEqual([false, app.session.get().token]);
});

test('on a line that never answers the app opens within five seconds, and a late token does not lock it', async () => {
  const app = await startApp();
  await signIn(app.session);
  await expireTokens();
  await rule({ path: '/users/me', delayMs: 5200, times: 1 });
  const startedAt = Date.now();
  const session = await app.restart();
  expect(Date.now() - startedAt).toBeLessThan(5000);
  const { token, lockingTokens } = session.get();
  await until(() => session.get().token !== token);
  expect(session.get().lockingTokens).toBe(lockingTokens);
}, 15_000);

test('after a sign-out without a connection the phone gives up its push token before the next one registers', async () => {
  const app = await startApp();
  const { push } = require('#/platform/push') as typeof import('#/platform/push');
  const giveUp = jest.spyOn(push, 'giveUpToken').mockRejectedValueOnce(new Error('offline')).mockResolvedValue();
  jest.spyOn(push, 'token').mockResolvedValue('push-token');
  await signIn(app.session);
  await rule({ path: '*', drop: true });
  await app.session.actions.logout(app.session.get().token);
  expect(giveUp).toHaveBeenCalledTimes(1);

  await standIn.ask('DELETE', '/control/rules');
  const { registerDeviceToken } = require('./pushRegistration') as typeof import('./pushRegistration');
  const { accessToken } = await standIn.signIn('noor');
  expect(await registerDeviceToken(accessToken)).toBe(true);
  expect(await registerDeviceToken(accessToken)).toBe(true);
  expect(giveUp).toHaveBeenCalledTimes(2);
});

test('signing out, however often at once, stops the pushes before it ends the session', async () => {
  const app = await startApp();
  await signIn(app.session);
  await standIn.ask('DELETE', '/control/requests');
  await Promise.all([
    app.session.actions.logout(app.session.get().token),
    app.session.actions.logout(app.session.get().token),
  ]);
  const { body } = await standIn.ask('GET', '/control/requests');
  expect(body.map(({ path }: { path: string }) => path)).toEqual([
    '/notifications/devices/unregister',
    '/devices/signout-current',
    '/auth/logout',
  ]);
});

test('who signs out after a night away, with an expired token, leaves the list of devices all the same', async () => {
  const app = await startApp();
  await signIn(app.session);
  await expireTokens();
  const elsewhere = await standIn.as('marisol');
  const devices = async () =>
    (await elsewhere('GET', '/devices')).body.devices.map(({ label }: SignedInDevice) => label);
  expect(await devices()).toContain('Test phone');
  const refreshToken = await app.getRefreshToken();
  await app.session.actions.logout(app.session.get().token);
  expect(await devices()).not.toContain('Test phone');
  expect(await callsOf('POST', '/auth/refresh')).toHaveLength(1);
  const [farewell] = await callsOf('POST', '/auth/logout');
  expect(farewell.body.refreshToken).not.toBe(refreshToken);
  expect(await app.getRefreshToken()).toBeNull();
});

test("a colleague's alarm stays on the phone when the back end ends the session, until somebody else signs in", async () => {
  const app = await startApp();
  const { push } = require('#/platform/push') as typeof import('#/platform/push');
  const hideAll = jest.spyOn(push, 'hideAll').mockResolvedValue();
  const endSession = async () => {
    await rule({ path: '/users/me', status: 403, times: 1, body: { error: { code: 'SESSION_INVALID', message: '' } } });
    await getMe(app).catch(() => {});
    await until(() => app.session.get().token === null);
  };
  await signIn(app.session);
  await endSession();
  await signIn(app.session);
  await endSession();
  expect(hideAll).not.toHaveBeenCalled();
  await app.session.actions.login('noor@example.com', 'kestrava-demo');
  expect(hideAll).toHaveBeenCalledTimes(1);
  await app.session.actions.logout(app.session.get().token);
  expect(hideAll).toHaveBeenCalledTimes(2);
});

test('who signs out on a dead line and closes the app at once is signed out at the next start', async () => {
  const { session, getToken, storage, restart } = await startApp();
  await signIn(session);
  await rule({ path: '*', delayMs: 4000 });
  const signingOut = session.actions.logout(session.get().token);
  await wait(500);
  expect([await getToken(), await storage.get('caveo_user')]).toEqual([null, null]);
  expect((await restart()).get().token).toBeNull();
  await signingOut;
}, 15_000);

test('a lost user record is made anew before the session is handed on', async () => {
  const app = await startApp();
  await signIn(app.session);
  await app.storage.set('caveo_user', '{broken');
  expect((await app.restart()).get()).toMatchObject({ token: expect.any(String), user: { id: 'u-marisol' } });
});

test('a user record whose name is no text, and whose id is a number, is read as one without a name', async () => {
  const app = await startApp();
  await signIn(app.session);
  await app.storage.set('caveo_user', JSON.stringify({ id: 7, workingName: { first: 'Marisol' }, email: 3 }));
  const { user } = (await app.restart()).get();
  expect(user).toEqual({ id: '7' });
});

test('without a user id the app starts signed out and tries again next time', async () => {
  const app = await startApp();
  await signIn(app.session);
  await app.storage.remove('caveo_user');
  await rule({ path: '/users/me', status: 500 });
  expect((await app.restart()).get()).toMatchObject({ token: null, user: null });
  expect(await app.getToken()).not.toBeNull();
});

test('a stored session survives a start without network', async () => {
  const app = await startApp();
  await signIn(app.session);
  await rule({ path: '*', drop: true });
  expect((await app.restart()).get()).toMatchObject({ token: expect.any(String), user: { id: 'u-marisol' } });
});

test('a sign-in answered without a user, after a sign-out that failed, still learns who it is', async () => {
  const app = await startApp();
  await signIn(app.session);
  const disk = jest.spyOn(app.storage, 'remove').mockRejectedValue(new Error('disk full'));
  const leaving = expect(app.session.actions.logout(app.session.get().token)).rejects.toThrow('disk full');
  const { accessToken } = await standIn.signIn('noor');
  await rule({ path: '/auth/login', status: 200, body: { accessToken } });
  await signIn(app.session);
  await leaving;
  disk.mockRestore();
  expect(app.session.get()).toMatchObject({ token: accessToken, user: { id: 'u-noor' } });
});

test('an unfinished sign-up and a wrong password start no session', async () => {
  const app = await startApp();
  await expect(app.session.actions.login('marisol@example.com', 'wrong')).rejects.toMatchObject({ status: 401 });
  await rule({ path: '/auth/login', status: 200, body: { resume: true, accessToken: 'x', user: { id: 'y' } } });
  await expect(signIn(app.session)).resolves.toMatchObject({ resume: true });
  expect(app.session.get()).toMatchObject({ token: null });
  expect(app.session.actions.getBackupPassword()).toBeNull();
  expect(await app.getToken()).toBeNull();
});

test('an application that is refused reads so although an earlier one is in review; accepted without a word, it waits', async () => {
  const { session } = await startApp();
  const application = { email: 'marisol@example.com', password: 'kestrava-demo' };
  await standIn.ask('POST', '/control/account', { username: 'marisol', status: 'pending' });
  await rule({ path: '/auth/register', status: 409, body: { error: { message: 'Too dark.' } }, times: 1 });
  await expect(session.actions.register(application)).rejects.toThrow('Too dark.');
  await rule({ path: '/auth/register', status: 200, body: {} });
  await expect(session.actions.register(application)).resolves.toEqual({});
  expect(session.get()).toMatchObject({ token: null, user: null });
});
