import { RelayClient, RelayDevice } from './relay';

/** As on a phone: closed before it is open, it says nothing, and opens later all the same. */
class FakeSocket {
  static CONNECTING = 0;
  static OPEN = 1;
  static all: FakeSocket[] = [];
  static get last() {
    return FakeSocket.all.at(-1) as FakeSocket;
  }

  readyState = 0;
  sent: string[] = [];
  onopen?: () => void;
  onmessage?: (event: { data: unknown }) => void;
  onerror?: () => void;
  onclose?: (event: { code: number }) => void;

  constructor(readonly url: string) {
    FakeSocket.all.push(this);
  }

  open() {
    this.readyState = 1;
    this.onopen?.();
  }
  close() {
    if (this.readyState === 1) this.lose(1000);
    else if (this.readyState === 0) this.readyState = 2;
  }
  lose(code: number) {
    this.readyState = 3;
    this.onclose?.({ code });
  }
  send(text: string) {
    this.sent.push(text);
  }
}

const realSocket = globalThis.WebSocket;
beforeEach(() => {
  jest.useFakeTimers();
  FakeSocket.all = [];
  globalThis.WebSocket = FakeSocket as unknown as typeof WebSocket;
});
afterEach(() => {
  jest.useRealTimers();
  globalThis.WebSocket = realSocket;
});

function createClient() {
  const seen = {
    status: [] as string[],
    frames: [] as unknown[],
    revoked: 0,
    taken: [] as [from: number, until: number][],
  };
  const device = new RelayDevice();
  const client = new RelayClient({
    url: 'ws://relay',
    session: 'token',
    device,
    onStatus: (status) => seen.status.push(status),
    onFrame: (frame) => seen.frames.push(frame),
    onTaken: (...taken) => seen.taken.push(taken),
    onRevoked: () => {
      seen.revoked += 1;
    },
  });
  return { client, device, seen };
}

const sentTexts = (socket: FakeSocket) => socket.sent.map((text) => JSON.parse(text).ciphertext);

/** How long the client waits before it opens another socket. */
function pauseAfter(close: () => void) {
  const before = FakeSocket.all.length;
  close();
  for (let waited = 0; waited <= 20000; waited += 500) {
    if (FakeSocket.all.length > before) return waited;
    jest.advanceTimersByTime(500);
  }
  return null;
}

test('comes back after growing pauses, from the start again once it was online', () => {
  const { client, seen } = createClient();
  client.connect();
  const closes = () => pauseAfter(() => FakeSocket.last.lose(1006));
  expect([closes(), closes(), closes(), closes(), closes(), closes()]).toEqual([1000, 2000, 4000, 8000, 15000, 15000]);
  FakeSocket.last.open();
  expect(closes()).toBe(1000);
  expect(seen.status.slice(0, 4)).toEqual(['connecting', 'offline', 'connecting', 'offline']);

  // A pending device has a pause of its own, which leaves the others as they were.
  expect(pauseAfter(() => FakeSocket.last.lose(4005))).toBe(5000);
  expect(closes()).toBe(2000);
  // A socket that never opens is given up.
  expect(pauseAfter(() => jest.advanceTimersByTime(10000))).toBe(4000);
});

test('a signal of a call does not wait for the next attempt, whose timer stands still in the background', () => {
  const { client } = createClient();
  client.connect();
  FakeSocket.last.open();
  FakeSocket.last.lose(1006);
  client.hurry();
  client.hurry();
  expect(FakeSocket.all).toHaveLength(2);
  client.pause();
  client.hurry();
  expect(FakeSocket.all).toHaveLength(2);

  // Nor for a connection that still has much to carry before it ends.
  client.resume();
  const full = FakeSocket.last;
  full.open();
  full.close = () => {
    full.readyState = 2;
  };
  client.renewWhenCarried();
  client.hurry();
  expect(FakeSocket.all).toHaveLength(4);
});

test('a revoked device stays away until the app asks for it', () => {
  const { client, seen } = createClient();
  client.connect();
  FakeSocket.last.open();
  expect(pauseAfter(() => FakeSocket.last.lose(4003))).toBeNull();
  expect(seen.revoked).toBe(1);
  client.reconnectNow();
  FakeSocket.last.open();
  expect(FakeSocket.all).toHaveLength(2);

  client.pause();
  client.reconnectNow();
  expect(FakeSocket.all).toHaveLength(2);
  client.resume();
  expect(FakeSocket.all).toHaveLength(3);
});

test("a connection ends before it has more to carry than a phone's socket holds, and the next one goes on", () => {
  const { client, seen } = createClient();
  client.connect();
  FakeSocket.last.open();
  const send = () => client.send('theo', 'x'.repeat(999_000), { life: 0 });
  expect(Array.from({ length: 16 }, send)).toEqual([...Array(15).fill(true), false]);
  expect(seen.taken).toHaveLength(1);
  FakeSocket.last.open();
  expect(send()).toBe(true);
});

test('a replaced socket has no say any more', () => {
  const { client, seen } = createClient();
  client.connect();
  const old = FakeSocket.last;
  client.connect();
  old.open();
  old.onmessage?.({ data: '{"type":"message","id":"1","ciphertext":"c"}' });
  expect(seen).toMatchObject({ status: ['connecting', 'connecting'], frames: [] });
});

test('a phone put away while it connects is offline, whatever its socket does later', () => {
  const { client, seen } = createClient();
  client.connect();
  const socket = FakeSocket.last;
  client.pause();
  socket.open();
  expect([seen.status, socket.readyState]).toEqual([['connecting', 'offline'], 3]);
});

test('a pause that was cut short does not end the connection that came of it', () => {
  const { client } = createClient();
  client.connect();
  for (const _ of [1, 2, 3]) pauseAfter(() => FakeSocket.last.lose(1006));
  FakeSocket.last.lose(1006);
  client.reconnectNow();
  FakeSocket.last.open();
  expect(pauseAfter(() => {})).toBeNull();
  expect(FakeSocket.last.readyState).toBe(FakeSocket.OPEN);
});

test('tells what the relay has: what left a while before it was heard, and all when the connection ended well', () => {
  const { client, seen } = createClient();
  client.connect();
  FakeSocket.last.open();
  const openedAt = Date.now();
  jest.advanceTimersByTime(8000);
  FakeSocket.last.onmessage?.({ data: '{"type":"news"}' });
  client.pause();
  client.resume();
  FakeSocket.last.open();
  FakeSocket.last.lose(1006);
  expect(seen.taken).toEqual([
    [openedAt, openedAt + 3000],
    [openedAt, openedAt + 8000],
  ]);
});

test('names the device once it has one', () => {
  const { client, device } = createClient();
  client.connect();
  expect(FakeSocket.last.url).toBe('ws://relay/relay?token=token');
  expect([device.set('', true), device.set('a b', true), device.set('a b', true)]).toEqual([false, true, false]);
  client.connect();
  expect(FakeSocket.last.url).toBe('ws://relay/relay?token=token&device=a%20b&primary=1');
});

test('the session token stands in the address and nowhere else', () => {
  const said = (['log', 'info', 'warn', 'error'] as const).map((level) => jest.spyOn(console, level));
  const { client, seen } = createClient();
  client.connect();
  FakeSocket.last.onerror?.();
  FakeSocket.last.lose(1006);
  jest.advanceTimersByTime(1000);
  FakeSocket.last.open();
  FakeSocket.last.lose(4003);
  expect(said.flatMap(({ mock }) => mock.calls)).toEqual([]);
  expect(JSON.stringify(seen)).not.toContain('token');
});

test('hands on what it can read', () => {
  const { client, seen } = createClient();
  client.connect();
  FakeSocket.last.open();
  for (const data of [
    'nonsense',
    'null',
    '{"type":"message","ciphertext":"no id"}',
    '{"type":"news","id":"1"}',
    '{"type":"message","id":"1","ciphertext":"c","ts":5,"src":7}',
    '{"type":"expired","id":"2"}',
  ]) {
    FakeSocket.last.onmessage?.({ data });
  }
  expect(seen.frames).toEqual([
    { kind: 'message', id: '1', ciphertext: 'c', ts: 5 },
    { kind: 'expired', id: '2' },
  ]);
});

test('writes only the fields that are set', () => {
  const { client } = createClient();
  client.connect();
  FakeSocket.last.open();
  client.send('noor', 'c', { id: '', notify: false, callKind: 'call' });
  client.send('noor', 'c', { id: 'm', notify: true, toDevice: 'd', gid: 'g', callKind: 'call', cid: 'x' });
  client.recv('f');
  expect(FakeSocket.last.sent).toEqual([
    '{"type":"send","to":"noor","ciphertext":"c"}',
    '{"type":"send","to":"noor","ciphertext":"c","id":"m","notify":true,"toDevice":"d","gid":"g","callKind":"call","cid":"x"}',
    '{"type":"recv","id":"f"}',
  ]);
});

test('keeps the latest 200 frames while it is offline, and sends them in order', () => {
  const { client } = createClient();
  for (let n = 0; n < 203; n += 1) expect(client.send('noor', String(n))).toBe(false);
  client.recv('not kept');
  client.connect();
  const socket = FakeSocket.last;
  const { send } = socket;
  socket.send = (text) => {
    if (socket.sent.length === 10) throw new Error('The line is dead');
    send.call(socket, text);
  };
  socket.open();
  client.connect();
  FakeSocket.last.open();
  client.send('noor', 'after');
  const texts = Array.from({ length: 200 }, (_, n) => String(n + 3));
  expect([sentTexts(socket), sentTexts(FakeSocket.last)]).toEqual([texts.slice(0, 10), [...texts.slice(10), 'after']]);
});

test('what is of use for a while only goes within that time, or never', () => {
  const { client } = createClient();
  client.send('noor', 'old offer', { life: 45000 });
  jest.advanceTimersByTime(30000);
  client.send('noor', 'typing', { life: 0 });
  client.send('noor', 'offer', { life: 45000 });
  jest.advanceTimersByTime(20000);
  client.connect();
  FakeSocket.last.open();
  expect(client.send('noor', 'more typing', { life: 0 })).toBe(true);
  expect(sentTexts(FakeSocket.last)).toEqual(['offer', 'more typing']);
});

test('a frame that would end the connection is refused', () => {
  const { client } = createClient();
  client.connect();
  FakeSocket.last.open();
  expect(() => client.send('noor', 'a'.repeat(1_000_001))).toThrow('too large');
  client.send('noor', 'hello');
  expect(sentTexts(FakeSocket.last)).toEqual(['hello']);
});

test('news that arrives while a slow line may still carry a photo does not confirm the photo', () => {
  const { client, seen } = createClient();
  client.connect();
  FakeSocket.last.open();
  jest.advanceTimersByTime(1000);
  const sentAt = Date.now();
  client.send('theo', 'c'.repeat(600_000));
  const lastTaken = (wait: number) => {
    jest.advanceTimersByTime(wait);
    FakeSocket.last.onmessage?.({ data: '{}' });
    return seen.taken.at(-1)?.[1] ?? 0;
  };
  expect(lastTaken(20_000)).toBeLessThan(sentAt);
  expect(lastTaken(20_000)).toBeGreaterThan(sentAt);
});
