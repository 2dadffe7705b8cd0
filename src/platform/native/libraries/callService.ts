import { requireOptionalNativeModule } from 'expo';

export interface CallService {
  /** Keeps the microphone on while the app is away, and shows a notification. Works only while the app is in front. */
  start(title: string, channel: string): Promise<unknown>;
  /**
   * People talk from now on. Until `stop` no other app plays music; while they don't use the loudspeaker, a headset is used
   * where there is one, or else the screen is off as long as the phone is at the ear.
   */
  setSound(isLoud: boolean): Promise<unknown>;
  stop(): Promise<unknown>;
  /**
   * Plays a sound of the Android project again and again; `sound` has no file ending. It is as loud as the phone rings, or,
   * for a call of her own, where and as loud as she will hear the other one.
   */
  startRing(sound: string, isOwnCall: boolean): Promise<unknown>;
  stopRing(): Promise<unknown>;
}

/** The module of this repository (`modules/call-service`); null in a build without it. */
export const callService = requireOptionalNativeModule<CallService>('CallService');
