import { useEffect, useEffectEvent, useRef } from 'react';
import { ignoreFailure } from '#/base/inBackground';
import { onAppActive } from '#/platform/appState';
import { useCameraAccess } from '#/platform/camera';
import type { CameraAccess, Facing } from '#/platform/camera.types';

/** Asks for the camera as long as it is missing: at once, and whenever the user comes back to the app. */
export function useCameraPermission(facing: Facing): CameraAccess {
  const access = useCameraAccess(facing);
  const { isAllowed } = access;
  const isAsking = useRef(false);

  const request = async () => {
    isAsking.current = true;
    await access.request().catch(ignoreFailure);
    isAsking.current = false;
  };
  const ask = useEffectEvent(request);

  useEffect(() => {
    if (isAllowed) return;
    let isOutForQuestion = false;
    ask();
    return onAppActive((isActive) => {
      // Closing the system's permission dialog also counts as a return to the app: do not ask again.
      if (!isActive) isOutForQuestion = isAsking.current;
      else if (!isOutForQuestion) ask();
    });
  }, [isAllowed]);

  return { ...access, request };
}
