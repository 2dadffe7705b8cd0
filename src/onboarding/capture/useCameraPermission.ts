import { useEffect } from 'react';
import { ignoreFailure } from '#/base/inBackground';
import { onAppActive } from '#/platform/appState';
import { useCameraAccess } from '#/platform/camera';
import type { Facing } from '#/platform/camera.types';

/** Asks for the camera as long as it is missing: at once, and whenever the user comes back to the app. */
export function useCameraPermission(facing: Facing) {
  const access = useCameraAccess(facing);
  const { isAllowed, request } = access;

  useEffect(() => {
    if (isAllowed) return;
    let isAsking = false;
    let isOutForQuestion = false;
    const ask = async () => {
      isAsking = true;
      await request().catch(ignoreFailure);
      isAsking = false;
    };
    ask();
    return onAppActive((isActive) => {
      // Closing the system's permission dialog also counts as a return to the app: do not ask again.
      if (!isActive) isOutForQuestion = isAsking;
      else if (!isOutForQuestion) ask();
    });
  }, [isAllowed]);

  return access;
}
