import { useIsFocused } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { useStack } from '#/navigation';
import { isAppActive, onAppActive } from '#/platform/appState';
import { errorReporting } from '#/platform/errorReporting';
import { type CameraCall, type CameraGate, createCameraGate } from './cameraGate';

/** The screen is left after this time even if a camera call is still running. */
const HOLD_MAX_MS = 10_000;

function report(call: CameraCall, error: unknown) {
  const fault = error instanceof Error ? error : new Error(String(error));
  errorReporting.exception(fault, { tags: { area: 'camera', call } });
}

export const newCameraGate = () => createCameraGate(report);

/**
 * Ties a gate to its screen, and tells whether the camera may run. A screen that is being left goes once the camera has
 * finished what it is doing; `onLeave` runs first, and once.
 */
export function useCameraGate(gate: CameraGate, onLeave?: () => void): boolean {
  const { navigation } = useStack();
  const isFocused = useIsFocused();
  const [isForeground, setForeground] = useState(isAppActive);

  useEffect(() => gate.set('focused', isFocused), [gate, isFocused]);

  useEffect(
    () =>
      onAppActive((isActive) => {
        gate.set('foreground', isActive);
        setForeground(isActive);
      }),
    [gate],
  );

  useEffect(() => {
    let hasLeft = false;
    let held: Parameters<typeof navigation.dispatch>[0] | null = null;
    return navigation.addListener('beforeRemove', (event) => {
      if (!hasLeft) onLeave?.();
      hasLeft = true;
      if (!gate.isBusy()) return void gate.leave();
      event.preventDefault();
      const isWaiting = held !== null;
      held = event.data.action;
      if (isWaiting) return;
      gate.leave(HOLD_MAX_MS).then(() => {
        const action = held;
        held = null;
        if (action) navigation.dispatch(action);
      });
    });
  }, [gate, navigation, onLeave]);

  useEffect(() => gate.close, [gate]);

  return isFocused && isForeground;
}
