import { setAudioModeAsync } from 'expo-audio';

let isHeardInSilence = true;

/** Whether sounds are played while the phone is set to silent: a voice note that was tapped is, a ringing call is not. */
export async function hearInSilence(isHeard: boolean): Promise<void> {
  // Only on a change: the library also sets the way sound takes, which a running call has chosen.
  if (isHeard === isHeardInSilence) return;
  isHeardInSilence = isHeard;
  await setAudioModeAsync({ playsInSilentMode: isHeard });
}
