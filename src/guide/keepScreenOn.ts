import { secureScreen } from '#/platform/native/secureScreen';

/** Keeps the display awake while something plays. Without the native module the phone sleeps as it is used to. */
export const setKeepScreenOn = (isOn: boolean): void => secureScreen.setKeepScreenOn?.(isOn);
