import { hasNativeModule, nativeModule, onNativeEvent } from './module';

export interface ShareIntake {
  /** The text whose sharing launched the app. */
  getInitialShare(): Promise<string | null>;
}

export const shareIntake = nativeModule<ShareIntake>('ShareIntake');

export const hasShareIntake = (): boolean => hasNativeModule('ShareIntake');

export const onShared = (listener: (payload: unknown) => void): (() => void) =>
  onNativeEvent('ShareIntake', 'CaveoShareReceived', listener);
