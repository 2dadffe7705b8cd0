import { setAudioModeAsync } from 'expo-audio';

let playsInSilentMode = true;

/** Whether sounds are played while the phone is set to silent: a voice note that was tapped is, a ringing call is not. */
export async function setPlaysInSilentMode(plays: boolean): Promise<void> {
  // Only on a change: the library also resets the loudspeaker, which a running call may have switched off.
  if (plays === playsInSilentMode) return;
  playsInSilentMode = plays;
  await setAudioModeAsync({ playsInSilentMode: plays });
}
