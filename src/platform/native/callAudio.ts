import { nativeModule } from './module';

/** The sounds of a call before it is answered. Each plays again and again until it is stopped. */
export interface CallAudio {
  /** Somebody is calling this phone. */
  startRingtone(): void;
  stopRingtone(): void;
  /** The other phone rings. */
  startRingback(): void;
  stopRingback(): void;
}

export const callAudio = nativeModule<CallAudio>('CallAudio');
