import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';
import { inBackground } from '#/base/inBackground';
import type { CallSession } from './callSession.types';
import { callService } from './native/libraries/callService';
import { channelId, makeChannels } from './native/libraries/channels';
import { type CallSound, setCallSound } from './native/libraries/silentMode';
import { text } from './native/notificationTexts';

/** Who keeps the screen on. */
const CALL = 'call';

let isUp = false;

function sendSoundTo(sound: CallSound) {
  inBackground(setCallSound(sound));
  // After the audio library, which would send a headset's sound elsewhere.
  if (callService) inBackground(callService.setSound(sound === 'loudspeaker'));
}

/** She is heard after she has left the app, too. */
async function keepMicrophone() {
  if (!callService) return;
  // A service whose notification has no channel ends the app.
  await makeChannels();
  const title = await text('messages.misc.call');
  if (isUp) await callService.start(title, channelId('ongoingCall'));
}

export const callSession: CallSession = {
  begin() {
    isUp = true;
    sendSoundTo('earpiece');
    inBackground(keepMicrophone());
    // With the screen off timers stand still, and a call that breaks could not recover.
    inBackground(activateKeepAwakeAsync(CALL));
  },
  setLoudspeaker(isOn) {
    if (isUp) sendSoundTo(isOn ? 'loudspeaker' : 'earpiece');
  },
  end() {
    isUp = false;
    inBackground(setCallSound(null));
    if (callService) inBackground(callService.stop());
    inBackground(deactivateKeepAwake(CALL));
  },
};
