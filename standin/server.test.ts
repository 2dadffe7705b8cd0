/*
 * Tests what the back ends share: tokens, hand-offs, pushes, and the control calls that make the
 * server fail, lag or answer sparsely. All tests use one server, which is reset before each of
 * them, so rules and clock offsets do not leak from one to the next. Most go over HTTP; the
 * hand-off test also reaches into the server's world to redeem tokens directly.
 */
import { startForTest, type TestServer } from './testing.ts';

const DAY = 86_400_000;

let standIn: TestServer;
beforeAll(async () => {
  standIn = await startForTest();
});
beforeEach(() => standIn.ask('POST', '/control/reset'));
afterAll(() => standIn.server.close());

const refresh = (refreshToken: string) => standIn.ask('POST', '/auth/refresh', { refreshToken });

describe('tokens', () => {
  it('refuses a forged, a foreign and an ended one', async () => {
    const { accessToken } = await standIn.signIn('noor');
    const [head, , signature] = accessToken.split('.');
    // The forged claims name another user and an expiry far ahead, so the 401 below can come only
    // from the signature, which belongs to the original claims.
    const claims = Buffer.from(JSON.stringify({ sub: 'u-theo', exp: 9e9 })).toString('base64url');
    const me = async (token: string) => (await standIn.askAs(token)('GET', '/users/me')).status;

    expect(await me(accessToken)).toBe(200);
    expect(await me(`${head}.${claims}.${signature}`)).toBe(401);
    expect(await me('nonsense')).toBe(401);
    // The token is intact and was accepted a moment ago; only the clock has moved, beyond its
    // lifetime.
    await standIn.ask('POST', '/control/clock', { offsetMs: 31 * DAY });
    expect(await me(accessToken)).toBe(401);
  });

  it('takes a refresh token again only while its answer may have got lost', async () => {
    const { refreshToken } = await standIn.signIn('noor');
    await refresh(refreshToken);
    // Using the same token twice in a row is allowed, since a client whose first answer was lost
    // has nothing else to send.
    const second = await refresh(refreshToken);
    expect(second.status).toBe(200);

    // Using the new access token proves that the answer has arrived. From then on the old refresh
    // token is refused, while the one that came with that answer still works.
    await standIn.askAs(second.body.accessToken)('GET', '/users/me');
    expect((await refresh(refreshToken)).status).toBe(401);
    expect((await refresh(second.body.refreshToken)).status).toBe(200);
  });

  it('ends access early while refresh still works', async () => {
    const { accessToken, refreshToken } = await standIn.signIn('noor');
    // Only access ends here. The refresh token was issued before this call and still yields a
    // working pair.
    await standIn.ask('POST', '/control/expire-tokens', { username: 'noor' });
    expect((await standIn.askAs(accessToken)('GET', '/users/me')).status).toBe(401);
    const { body } = await refresh(refreshToken);
    expect((await standIn.askAs(body.accessToken)('GET', '/users/me')).body.username).toBe('noor');
  });
});

it('lets a hand-off token in once, at its own target, and for a short time', async () => {
  const noor = await standIn.as('noor');
  const { handoff } = standIn.server.world;
  const mint = async () => (await noor('POST', '/launcher/handoff-token', { targetApp: 'caveo' })).body.token;

  const token = await mint();
  expect(handoff.redeem(token, 'caveo')).toBe('u-noor');
  expect(() => handoff.redeem(token, 'caveo')).toThrow();
  // Every case mints its own token, because the first is used up and would throw whatever the
  // target or the time.
  const other = await mint();
  expect(() => handoff.redeem(other, 'messenger')).toThrow();
  const late = await mint();
  await standIn.ask('POST', '/control/clock', { offsetMs: DAY });
  expect(() => handoff.redeem(late, 'caveo')).toThrow();
});

describe('pushes', () => {
  it('wait for a phone that is not listening, and follow the person who uses it', async () => {
    const push = (username: string, type: string) => standIn.ask('POST', '/control/push', { username, data: { type } });
    const noor = await standIn.as('noor');
    await noor('POST', '/notifications/devices', { token: 'phone-1', platform: 'android', appVersion: '5.9' });
    // Nobody listens yet; the push has to be kept until the phone connects.
    await push('noor', 'early');
    const phone = await standIn.listen('phone-1');
    expect(await phone.next()).toEqual({ type: 'early' });

    const theo = await standIn.as('theo');
    await theo('POST', '/notifications/devices', { token: 'phone-1', platform: 'android', appVersion: '5.9' });
    // The phone has passed to Theo by now, so Noor's late unregistering must not cut him off. Her
    // push must not show up either: the next message read is his.
    await noor('POST', '/notifications/devices/unregister', { token: 'phone-1' });
    await push('noor', 'not for this phone any more');
    await push('theo', 'mine');
    expect(await phone.next()).toEqual({ type: 'mine' });
    phone.stop();
  });
});

describe('rules', () => {
  // A dropped connection makes the request reject, which is turned into 'lost' so that it can be
  // compared in a list with the statuses.
  const hit = () =>
    standIn.ask('GET', '/app-version').then(
      ({ status }) => status,
      () => 'lost',
    );

  it('answer in their order, as often as they say, and leave control calls alone', async () => {
    await standIn.ask('POST', '/control/rules', { path: '/app*', status: 503, times: 1 });
    await standIn.ask('POST', '/control/rules', { path: '*', drop: true, times: 1 });
    // Both rules match this path. The first is used up by the first call, the second by the next,
    // and the third call gets through to the real route.
    expect([await hit(), await hit(), await hit()]).toEqual([503, 'lost', 200]);
    const { body } = await standIn.ask('GET', '/control/requests');
    // Only the three hits are recorded. The calls that set the rules went to /control and are left
    // out.
    expect(body).toHaveLength(3);
  });

  it('can lose only the answer', async () => {
    const { refreshToken } = await standIn.signIn('noor');
    await standIn.ask('POST', '/control/rules', { path: '/auth/logout', drop: 'answer' });
    await expect(standIn.ask('POST', '/auth/logout', { refreshToken })).rejects.toThrow();
    // The caller saw a broken connection, yet the logout took effect: its refresh token no longer
    // works.
    expect((await refresh(refreshToken)).status).toBe(401);
  });
});

it('can show changes five seconds late, and answer no more than the app needs', async () => {
  const [marisol, noor] = await Promise.all([standIn.as('marisol'), standIn.as('noor')]);
  const getOwn = () => marisol('GET', '/alarms/current').then(({ body }) => body.alarm?.state);
  await standIn.ask('POST', '/control/loose-answers', { on: true });
  // Without an alarm the field is left out here, where the strict answer holds null.
  expect((await marisol('GET', '/alarms/current')).body).not.toHaveProperty('alarm');

  const { id } = (await marisol('POST', '/alarms', { session_id: null })).body.alarm;
  // The alarm exists, but reads lag by five seconds: the owner does not see it yet, and to Noor it
  // is unknown.
  expect([await getOwn(), (await noor('GET', `/alarms/${id}`)).status]).toEqual([undefined, 404]);
  await standIn.ask('POST', '/control/clock', { offsetMs: 5000 });
  expect([await getOwn(), (await noor('GET', `/alarms/${id}`)).status]).toEqual(['active', 200]);

  expect(await marisol('POST', `/alarms/${id}/stand-down`)).toEqual({ status: 200, body: {} });
  // The lag holds for the end as well. The offset below is again absolute, so it adds five seconds
  // to the five before.
  expect(await getOwn()).toBe('active');
  await standIn.ask('POST', '/control/clock', { offsetMs: 10_000 });
  expect(await getOwn()).toBeUndefined();
});
