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

/** The audio library is the second choice: for the loudspeaker it ends the call mode, and the other side hears itself. */
const sendSoundTo = (sound: CallSound) =>
  inBackground(callService ? callService.setSound(sound === 'loudspeaker') : setCallSound(sound));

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
    inBackground(callService ? callService.stop() : setCallSound(null));
    inBackground(deactivateKeepAwake(CALL));
  },
};
