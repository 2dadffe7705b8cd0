import { wait } from '#/base/wait';
import { until } from '#/testing/until';
import { startForTest, type TestServer } from '../../../standin/testing.ts';
import type { RelayFrame } from './relay';
import { createRest } from './rest';
import { createMessengerAuth } from './session';
import { createTestPhone } from './testing';

let standIn: TestServer;
beforeAll(async () => {
  standIn = await startForTest();
});
const open: { close(): void }[] = [];
afterEach(() => {
  for (const auth of open.splice(0)) auth.close();
});
afterAll(() => standIn.server.close());

async function enter(username: string, { phone = createTestPhone(), active = true } = {}) {
  const url = `${standIn.server.url}/messenger`;
  const ask = await standIn.as(username);
  const newHandoff = async (): Promise<string> =>
    (await ask('POST', '/launcher/handoff-token', { targetApp: 'messenger' })).body.token;
  const rest = createRest(url);
  const auth = createMessengerAuth({ rest, records: phone.store, url, newHandoff });
  open.push(auth);
  if (!active) auth.setActive(false);
  const token = await newHandoff();
  const end = await auth.start(token);
  return { ...auth, phone, token, rest, newHandoff, end };
}

const addresses = async () => {
  const { body } = await standIn.ask('GET', '/control/requests');
  return body
    .filter(({ path }: { path: string }) => path.endsWith('/relay'))
    .map(({ query }: { query: string }) => query);
};

test('a hand-off token opens a session once; a refused one leaves the messenger signed out', async () => {
  const noor = await enter('noor');
  expect(noor.get()).toMatchObject({ authState: 'authed', session: { userId: 'u-noor', username: 'noor' } });
  await until(() => noor.get().status === 'online');

  const url = `${standIn.server.url}/messenger`;
  const late = createMessengerAuth({ rest: createRest(url), records: createTestPhone().store, url });
  for (const token of [noor.token, null]) {
    expect(await late.start(token)).toBe('refused');
    expect(late.get()).toMatchObject({ authState: 'signedout', session: null });
  }
});

test.each([
  ['nothing', { drop: true }],
  ['a gateway', { status: 404, body: '<html>Back soon</html>' }],
])('a sign-in that %s has answered says so, and another token opens the session', async (_, rule) => {
  const path = '/messenger/messages/auth/handoff';
  await standIn.ask('POST', '/control/rules', { path, times: 1, ...rule });
  const noor = await enter('noor');
  expect([noor.end, noor.get().authState]).toEqual(['unanswered', 'signedout']);
  expect([await noor.start(await noor.newHandoff()), noor.get().authState]).toEqual(['done', 'authed']);
});

test('a session that the back end ends in mid-use is opened again, once for all calls, and nobody notices', async () => {
  const { get, rest, subscribe } = await enter('noor');
  await until(() => get().status === 'online');
  const session = get().session?.session ?? '';
  const statuses: string[] = [];
  subscribe(() => statuses.push(get().status));
  await standIn.ask('DELETE', '/control/requests');
  await standIn.ask('POST', '/control/rules', { path: '/messenger/messages/findable', status: 401, times: 2 });
  const answers = await Promise.all([rest.getFindable(session), rest.getFindable(session)]);
  expect(answers).toEqual([{ findable: true }, { findable: true }]);
  expect(get()).toMatchObject({ authState: 'authed', session: { session } });
  // The new connection may be there before a poll sees that the old one has ended.
  await until(() => statuses.includes('connecting') && get().status === 'online');
  const [address] = await addresses();
  expect(address).not.toContain(session);
  const { body } = await standIn.ask('GET', '/control/requests');
  expect(body.filter(({ path }: { path: string }) => path.endsWith('/auth/handoff'))).toHaveLength(1);
});

test('the first connection already names a device that this install knows', async () => {
  const phone = createTestPhone();
  await phone.records.savePlain('crypto.deviceId.u-noor', 'u-noor.1');
  await standIn.ask('DELETE', '/control/requests');
  const noor = await enter('noor', { phone });
  await until(() => noor.get().status === 'online');
  noor.actions.relaySetDevice('u-noor.1', true);
  noor.actions.relaySetDevice('u-noor.2', true);
  await until(() => noor.get().status === 'connecting');
  await until(() => noor.get().status === 'online');
  expect((await addresses()).map((query: string) => query.replace(/token=[^&]+/, ''))).toEqual([
    '?&device=u-noor.1&primary=1',
    '?&device=u-noor.2&primary=1',
  ]);
});

test('frames wait for whoever listens first, and rest with the relay while the app is away', async () => {
  const [noor, theo] = [await enter('noor'), await enter('theo')];
  theo.actions.relaySetDevice('u-theo.1', true);
  await until(() => theo.get().status === 'online');
  noor.actions.relaySend('u-theo', 'early');
  await wait(100);
  const heard: RelayFrame[] = [];
  theo.actions.subscribeIncoming((frame) => {
    heard.push(frame);
    theo.actions.relayRecv(frame.id);
  });
  await until(() => heard.length === 1);

  theo.setActive(false);
  await until(() => theo.get().status === 'offline');
  noor.actions.relaySend('u-theo', 'meanwhile');
  theo.actions.relaySend('u-noor', 'answer');
  theo.setActive(true);
  await until(() => heard.length === 2);
  expect(heard).toMatchObject([
    { ciphertext: 'early', src: 'u-noor' },
    { ciphertext: 'meanwhile', src: 'u-noor' },
  ]);
  const { body } = await standIn.ask('GET', '/control/relay/frames');
  expect(body.sent.at(-1)).toMatchObject({ src: 'u-theo', ciphertext: 'answer' });
});

test('a phone put away while it signs in connects only when it is taken out again', async () => {
  await standIn.ask('DELETE', '/control/requests');
  const noor = await enter('noor', { active: false });
  noor.actions.relaySetDevice('u-noor.1', true);
  noor.actions.relayReconnectNow();
  await wait(100);
  expect([noor.get().authState, await addresses()]).toEqual(['authed', []]);
  noor.setActive(true);
  await until(() => noor.get().status === 'online');
});

test('a flood of frames waits at the relay until somebody listens', async () => {
  const [noor, theo] = [await enter('noor'), await enter('theo')];
  theo.actions.relaySetDevice('u-theo.2', true);
  await until(() => theo.get().status === 'online');
  for (let n = 0; n < 300; n += 1) noor.actions.relaySend('u-theo', String(n), { toDevice: 'u-theo.2' });
  await wait(200);
  const heard = new Set<string>();
  theo.actions.subscribeIncoming((frame) => {
    if (frame.kind === 'message') heard.add(frame.ciphertext);
  });
  expect(heard.size).toBe(100);
  await until(() => heard.size === 300);
});

test('what the user has just set replaces the session only when it is news', async () => {
  const noor = await enter('noor');
  const { session } = noor.get();
  noor.actions.applyUsername('noor');
  noor.actions.applyFindable(true);
  expect(noor.get().session).toBe(session);
  noor.actions.applyFindable(false);
  noor.actions.applyUsername('noor_2');
  expect(noor.get().session).toEqual({ ...session, findable: false, username: 'noor_2' });
});
