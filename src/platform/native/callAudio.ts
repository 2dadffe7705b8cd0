import { nativeModule } from './module';

/** The sounds of a call before it is answered. Each plays again and again until it is stopped. */
export interface CallAudio {
  /** For an incoming call. */
  startRingtone(): void;
  stopRingtone(): void;
  /** For an outgoing call, while the other phone rings. */
  startRingback(): void;
  stopRingback(): void;
}

export const callAudio = nativeModule<CallAudio>('CallAudio');
