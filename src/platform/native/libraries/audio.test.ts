import { playAudio, playCallService } from '#/testing/nativeAudio';
import { called, play, settle } from '#/testing/nativeModules';
import { playNotifications } from '#/testing/nativeNotifications';

jest.unmock('../../callSession');
jest.mock('../../phoneFiles', () => ({}));

const { channels } = playNotifications();
play('ExpoKeepAwake', { activate: async () => {}, deactivate: async () => {} });
const phone = playAudio();
const { callAudio } = require('./callAudio') as typeof import('./callAudio');
const { voiceNote } = require('./voiceNote') as typeof import('./voiceNote');
const { callSession } = require('../../callSession') as typeof import('../../callSession');

const newest = () => phone.players.at(-1) as (typeof phone.players)[number];

afterEach(() => expect([phone.sounding(), phone.steeredAfterRelease()]).toEqual([0, 0]));

test('a ring repeats until it is stopped, and is silent then', async () => {
  callAudio.startRingtone();
  await settle();
  expect([newest().loop, phone.sounding()]).toEqual([true, 1]);
  // It respects a phone that is set to silent.
  expect(phone.playsInSilentMode).toBe(false);
  callAudio.stopRingtone();
  expect(phone.sounding()).toBe(0);

  // Stopped before it has begun.
  callAudio.startRingback();
  callAudio.stopRingback();
  await settle();
  expect(phone.players).toHaveLength(1);
});

test.each([
  ['it has ended', () => newest().report({ didJustFinish: true })],
  ['it cannot be played', () => newest().report({ error: 'Unknown format' })],
  ['it is stopped', () => void voiceNote.stopPlaying()],
  ['another one begins', () => void voiceNote.play('audio/mp4', 'BBBB').catch(() => {})],
])('a voice note is played from memory until %s', async (_, end) => {
  const ended = voiceNote.play('audio/mp4', 'AAAA');
  await settle();
  expect(newest().source.uri).toBe('data:audio/mp4;base64,AAAA');
  expect([phone.sounding(), phone.playsInSilentMode]).toEqual([1, true]);
  end();
  await ended;
  await voiceNote.stopPlaying();
  await settle();
  await voiceNote.stopPlaying();
});

test('of two notes that are tapped at once only the second is played', async () => {
  const before = phone.players.length;
  const notes = ['AAAA', 'BBBB'].map((note) => voiceNote.play('audio/mp4', note));
  await settle();
  expect([phone.players.length - before, newest().source.uri]).toEqual([1, 'data:audio/mp4;base64,BBBB']);
  await voiceNote.stopPlaying();
  await Promise.all(notes);
});

test('a call is heard at the ear, whatever else sounds meanwhile, until "Speaker" is pressed', async () => {
  callAudio.startRingtone();
  await settle();
  callAudio.stopRingtone();
  callSession.begin();
  await settle();
  expect(phone).toMatchObject({ route: 'earpiece', playsInSilentMode: true });
  expect([called('ExpoKeepAwake.activate'), called('ExpoKeepAwake.deactivate')]).toEqual([[['call']], []]);

  callAudio.startRingback();
  await settle();
  callAudio.stopRingback();
  const note = voiceNote.play('audio/mp4', 'AAAA');
  await settle();
  await voiceNote.stopPlaying();
  await note;
  expect(phone.route).toBe('earpiece');

  callSession.setLoudspeaker?.(true);
  await settle();
  expect(phone.route).toBe('loudspeaker');
  callSession.setLoudspeaker?.(false);
  await settle();
  expect(phone.route).toBe('earpiece');
  callSession.end();
  expect(called('ExpoKeepAwake.deactivate')).toEqual([['call']]);
  // Pressed as the call ended.
  callSession.setLoudspeaker?.(true);
  callAudio.startRingtone();
  await settle();
  expect(phone.playsInSilentMode).toBe(false);
  callAudio.stopRingtone();
});

test("with the repository's own module a call rings as the phone does, and is heard after she has left the app", async () => {
  const service = playCallService(channels);
  const before = called('ExpoAudio.setAudioModeAsync').length;
  let modules = { callAudio, callSession };
  jest.isolateModules(() => {
    modules = { ...require('./callAudio'), ...require('../../callSession') };
  });
  modules.callAudio.startRingtone();
  expect([service.ring, phone.sounding()]).toEqual(['incoming_call', 0]);
  modules.callAudio.stopRingtone();
  expect(service.ring).toBeNull();

  // A player of the audio library would let music play again when it ends, which is when somebody answers.
  modules.callAudio.startRingback();
  modules.callSession.begin();
  await settle();
  expect([service.ring, phone.sounding(), service.sound]).toEqual(['ringback', 0, 'quiet']);
  modules.callAudio.stopRingback();
  expect([service.isRunning, service.hasCrashed, service.ring]).toEqual([true, false, null]);
  modules.callSession.setLoudspeaker?.(true);
  expect(service.sound).toBe('loud');
  // The audio library would end the phone's call mode, which takes the echo away.
  expect(called('ExpoAudio.setAudioModeAsync')).toHaveLength(before);
  modules.callSession.end();
  expect([service.isRunning, service.sound]).toEqual([false, null]);
  // A call that ends at once leaves no service behind.
  modules.callSession.begin();
  modules.callSession.end();
  await settle();
  expect(service.isRunning).toBe(false);
});
