import { inBackground } from '#/inBackground';
import type { CallSession } from './callSession.types';
import { type CallSound, setCallSound } from './native/libraries/silentMode';

let isUp = false;

const sendSoundTo = (sound: CallSound | null) => inBackground(setCallSound(sound));

export const callSession: CallSession = {
  begin() {
    isUp = true;
    sendSoundTo('earpiece');
  },
  setLoudspeaker(isOn) {
    if (isUp) sendSoundTo(isOn ? 'loudspeaker' : 'earpiece');
  },
  end() {
    isUp = false;
    sendSoundTo(null);
  },
};
