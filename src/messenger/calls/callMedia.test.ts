import { callSession } from '#/platform/callSession';
import { captureMicrophone, createPeerConnection } from '#/platform/webrtc';
import type { AudioStream, PeerConnectionEvents } from '#/platform/webrtc.types';
import { createCallMedia } from './callMedia';
import type { CallMediaOptions } from './callMedia.types';

jest.mock('#/platform/callSession', () => ({
  callSession: { begin: jest.fn(), setLoudspeaker: jest.fn(), end: jest.fn() },
}));
jest.mock('#/platform/webrtc', () => ({ captureMicrophone: jest.fn(), createPeerConnection: jest.fn() }));

const track = { enabled: true, stop: jest.fn() };
const release = jest.fn();
const stream: AudioStream = { getTracks: () => [track], release };
let connections: { events: PeerConnectionEvents; addStream: jest.Mock; restartIce: jest.Mock; close: jest.Mock }[] = [];

beforeEach(() => {
  jest.useFakeTimers();
  connections = [];
  track.stop.mockClear();
  jest.mocked(captureMicrophone).mockReset().mockResolvedValue(stream);
  jest.mocked(createPeerConnection).mockImplementation((_, events) => {
    const connection = { events, addStream: jest.fn(), restartIce: jest.fn(), close: jest.fn() };
    connections.push(connection);
    return connection as never;
  });
});
afterEach(() => jest.useRealTimers());

const options: CallMediaOptions = { role: 'caller', policy: 'relay', ice: { iceServers: [] } };
const events = () => ({
  onLocalIce: jest.fn(),
  onLocalDescription: jest.fn(),
  onConnected: jest.fn(),
  onFailed: jest.fn(),
});

test('all legs share one microphone, which goes with the last of them', async () => {
  const [one, two] = [createCallMedia(), createCallMedia()];
  await Promise.all([one.start(options, events()), two.start(options, events())]);
  expect(captureMicrophone).toHaveBeenCalledTimes(1);
  expect(callSession.begin).toHaveBeenCalledTimes(1);
  one.setMuted(true);
  expect(track.enabled).toBe(false);
  one.close();
  one.close();
  await jest.advanceTimersByTimeAsync(0);
  expect([track.stop, release, callSession.end].map((end) => jest.mocked(end).mock.calls.length)).toEqual([0, 0, 0]);
  two.close();
  await jest.advanceTimersByTimeAsync(0);
  expect([track.stop, release, callSession.end].map((end) => jest.mocked(end).mock.calls.length)).toEqual([1, 1, 1]);
});

test('a leg that is closed while the microphone is asked for leaves none open', async () => {
  let allow = (_: AudioStream) => {};
  jest.mocked(captureMicrophone).mockReturnValue(new Promise((resolve) => (allow = resolve)));
  const leg = createCallMedia();
  const starting = leg.start(options, events());
  leg.close();
  allow(stream);
  await starting;
  await jest.advanceTimersByTimeAsync(0);
  expect([connections[0]?.addStream.mock.calls.length, track.stop.mock.calls.length]).toEqual([0, 1]);
});

test('a refused microphone is asked for again by the next call', async () => {
  jest.mocked(captureMicrophone).mockRejectedValueOnce(new Error('refused'));
  const [one, two] = [createCallMedia(), createCallMedia()];
  const both = await Promise.allSettled([one.start(options, events()), two.start(options, events())]);
  expect(both.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  for (const leg of [one, two]) leg.close();
  await one.start(options, events());
  expect(captureMicrophone).toHaveBeenCalledTimes(2);
  one.close();
});

test.each<[string, [state: string, after: number][], connected: number, failed: number]>([
  [
    'comes back in time',
    [
      ['disconnected', 3000],
      ['connected', 9000],
    ],
    1,
    0,
  ],
  ['stays away', [['disconnected', 8000]], 0, 1],
  [
    'fails twice',
    [
      ['failed', 10],
      ['failed', 0],
    ],
    0,
    1,
  ],
  [
    'fails and comes back',
    [
      ['failed', 3000],
      ['completed', 9000],
      ['failed', 10],
    ],
    1,
    0,
  ],
])('a connection that %s', async (_, states, connected, failed) => {
  const leg = createCallMedia();
  const heard = events();
  await leg.start(options, heard);
  for (const [state, after] of states) {
    connections[0]?.events.onState(state);
    await jest.advanceTimersByTimeAsync(after);
  }
  expect([heard.onConnected.mock.calls.length, heard.onFailed.mock.calls.length]).toEqual([connected, failed]);
  leg.close();
  await jest.advanceTimersByTimeAsync(10000);
  expect(heard.onFailed).toHaveBeenCalledTimes(failed);
});

test('in the background, where timers stand still, a connection that stays away ends, too', async () => {
  const leg = createCallMedia();
  const heard = events();
  await leg.start(options, heard);
  connections[0]?.events.onState('disconnected');
  jest.setSystemTime(Date.now() + 10_000);
  connections[0]?.events.onState('failed');
  expect(heard.onFailed).toHaveBeenCalledTimes(1);
  leg.close();
});
