import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';
import { allowScreenCaptureAsync, preventScreenCaptureAsync } from 'expo-screen-capture';
import { ignoreFailure, inBackground } from '#/inBackground';
import { onAppActive } from '../../appState';
import type { SecureScreen } from '../secureScreen';

const wanted = { isSecure: false, isAllowedHere: false, isAllowedInApp: false };
let isProtected = false;
let work: Promise<unknown> = Promise.resolve();

/** One change after the other, so that the last one holds. */
function protect() {
  work = work
    .then(async () => {
      const shouldProtect = wanted.isSecure && !wanted.isAllowedHere && !wanted.isAllowedInApp;
      if (shouldProtect === isProtected) return;
      await (shouldProtect ? preventScreenCaptureAsync() : allowScreenCaptureAsync());
      isProtected = shouldProtect;
    })
    // While the app has no window: tried again when it has.
    .catch(ignoreFailure);
}

onAppActive(protect);

export const secureScreen: SecureScreen = {
  setSecure(isSecure) {
    wanted.isSecure = isSecure;
    protect();
  },
  setScreenshotsAllowed(isAllowed) {
    wanted.isAllowedHere = isAllowed;
    protect();
  },
  setAppScreenshotsAllowed(isAllowed) {
    wanted.isAllowedInApp = isAllowed;
    protect();
  },
  setKeepScreenOn: (isOn) => inBackground(isOn ? activateKeepAwakeAsync() : deactivateKeepAwake()),
};
