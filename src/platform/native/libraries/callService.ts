import { requireOptionalNativeModule } from 'expo';

export interface CallService {
  /** Keeps the microphone on while the app is away, and shows a notification. Works only while the app is in front. */
  start(title: string, channel: string): Promise<unknown>;
  stop(): Promise<unknown>;
  /** Plays a sound of the Android project again and again, as loud as the phone rings; `sound` has no file ending. */
  startRing(sound: string): Promise<unknown>;
  stopRing(): Promise<unknown>;
  /** Also while the app is away or the screen is off. Pauses and pulses take turns, in milliseconds. */
  vibrate(pattern: number[]): Promise<unknown>;
}

/** The module of this repository (`modules/call-service`); null in a build without it. */
export const callService = requireOptionalNativeModule<CallService>('CallService');
