import { nativeModule } from './module';

export interface SecureScreen {
  /** The screen in front asks for protection against screenshots. */
  setSecure(isSecure: boolean): void;
  /** An allowance runs for the sub-app in front. */
  setScreenshotsAllowed(isAllowed: boolean): void;
  /** An allowance runs for the whole account. */
  setAppScreenshotsAllowed(isAllowed: boolean): void;
  setKeepScreenOn(isOn: boolean): void;
}

export const secureScreen = nativeModule<SecureScreen>('SecureScreen');
