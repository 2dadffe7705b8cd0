import { nativeModule } from './module';

export interface AppBackground {
  setColorLive(color: string): void;
  setColor(color: string): void;
}

const appBackground = nativeModule<AppBackground>('AppBackground');

/** The colour of the phone's window behind the app. */
export function setWindowColor(color: string) {
  try {
    appBackground.setColorLive?.(color);
    appBackground.setColor?.(color);
  } catch {
    // Only a colour behind the app.
  }
}
