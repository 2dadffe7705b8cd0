import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';
import { allowScreenCaptureAsync, preventScreenCaptureAsync } from 'expo-screen-capture';
import { ignoreFailure, inBackground } from '#/base/inBackground';
import { onAppActive } from '../../appState';
import type { SecureScreen } from '../secureScreen';

const wanted = { isSecure: false, isAllowedHere: false, isAllowedInApp: false };

/** The library counts who protects the window. This is our latest name there, or null. */
let protection: string | null = null;
let count = 0;
let work: Promise<unknown> = Promise.resolve();

async function protect(isNewWindow: boolean) {
  const shouldProtect = wanted.isSecure && !wanted.isAllowedHere && !wanted.isAllowedInApp;
  if (shouldProtect === (protection !== null) && !(shouldProtect && isNewWindow)) return;
  const earlier = protection;
  if (shouldProtect) {
    count += 1;
    const next = `page ${count}`;
    // Only a new name reaches the window.
    await preventScreenCaptureAsync(next);
    protection = next;
  } else {
    protection = null;
  }
  if (earlier) await allowScreenCaptureAsync(earlier);
}

/** One change after the other, so that the last one holds. */
function update(isNewWindow = false) {
  work = work.then(() => protect(isNewWindow)).catch(ignoreFailure);
}

// The system may have replaced the window meanwhile, for example after a change of its language or letter size.
onAppActive((isActive) => {
  if (isActive) update(true);
});

export const secureScreen: SecureScreen = {
  setSecure(isSecure) {
    wanted.isSecure = isSecure;
    update();
  },
  setScreenshotsAllowed(isAllowed) {
    wanted.isAllowedHere = isAllowed;
    update();
  },
  setAppScreenshotsAllowed(isAllowed) {
    wanted.isAllowedInApp = isAllowed;
    update();
  },
  setKeepScreenOn: (isOn) => inBackground(isOn ? activateKeepAwakeAsync() : deactivateKeepAwake()),
};
