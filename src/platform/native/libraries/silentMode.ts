import { setAudioModeAsync } from 'expo-audio';

/** Where a call's sound comes out. Headphones take the earpiece's part. */
export type CallSound = 'earpiece' | 'loudspeaker';

const wanted = { playsInSilentMode: true, call: null as CallSound | null };
/** What the library has from the start, and nothing else sets. */
let current = { playsInSilentMode: true, shouldRouteThroughEarpiece: false };

/** The library switches the loudspeaker on with every call that does not ask for the earpiece. */
async function update(): Promise<void> {
  const next = {
    playsInSilentMode: wanted.playsInSilentMode || wanted.call !== null,
    shouldRouteThroughEarpiece: wanted.call === 'earpiece',
  };
  if (
    next.playsInSilentMode === current.playsInSilentMode &&
    next.shouldRouteThroughEarpiece === current.shouldRouteThroughEarpiece
  ) {
    return;
  }
  current = next;
  await setAudioModeAsync(next);
}

/** Whether sounds are played while the phone is set to silent: a voice note that was tapped is, a ringing call is not. */
export async function setPlaysInSilentMode(plays: boolean): Promise<void> {
  wanted.playsInSilentMode = plays;
  await update();
}

/** From the beginning of a call to its end, which is null. */
export async function setCallSound(sound: CallSound | null): Promise<void> {
  wanted.call = sound;
  await update();
}
