import { type AudioPlayer, createAudioPlayer } from 'expo-audio';
import ringback from '#/assets/sounds/ringback.wav';
import ringtone from '#/assets/sounds/ringtone.wav';
import { inBackground } from '#/base/inBackground';
import type { CallAudio } from '../callAudio';
import { type CallService, callService } from './callService';
import { endPlayer } from './players';
import { setPlaysInSilentMode } from './silentMode';

/** Plays a sound again and again. A stop that comes while it is being started holds, too. */
function createRing(sound: number, playsInSilentMode: boolean) {
  let player: AudioPlayer | null = null;
  let isWanted = false;
  const begin = async () => {
    await setPlaysInSilentMode(playsInSilentMode);
    if (!isWanted || player) return;
    player = createAudioPlayer(sound);
    player.loop = true;
    player.play();
  };
  return {
    start() {
      isWanted = true;
      inBackground(begin());
    },
    stop() {
      isWanted = false;
      if (player) endPlayer(player);
      player = null;
    },
  };
}

const createPhoneRing = (service: CallService, sound: string, isOwnCall: boolean) => ({
  start: () => inBackground(service.startRing(sound, isOwnCall)),
  stop: () => inBackground(service.stopRing()),
});

/** The audio library knows only the volume of music, and lets other music play again between the ring and the talk. */
const incoming = callService ? createPhoneRing(callService, 'incoming_call', false) : createRing(ringtone, false);
const outgoing = callService ? createPhoneRing(callService, 'ringback', true) : createRing(ringback, true);

export const callAudio: CallAudio = {
  startRingtone: incoming.start,
  stopRingtone: incoming.stop,
  startRingback: outgoing.start,
  stopRingback: outgoing.stop,
};
