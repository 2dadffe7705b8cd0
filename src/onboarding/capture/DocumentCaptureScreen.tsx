/*
 * Wires one capture and its camera gate into a screen that shows the live camera, or the photo
 * just taken as soon as the capture's state holds a shot. Gate and capture are made together once
 * per mounted screen, and the state reaches the view through a subscription. Accepting the photo
 * closes the screen and then hands the file to the callback in the route's params.
 */
import { type RouteProp, useRoute } from '@react-navigation/native';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { type RootParamList, useSecureScreen, useStack } from '#/navigation';
import { idCheckAvailable } from '#/platform/native/idCheck';
import { StepLabel } from './CaptureHeader';
import { CapturePage } from './CapturePage';
import { createDocumentCapture } from './documentCapture';
import { PassportCamera } from './PassportCamera';
import { PhotoReview } from './PhotoReview';
import { newCameraGate, useCameraGate } from './useCameraGate';

const TEXTS = {
  title: 'documentCapture.camera_access',
  reason: 'documentCapture.photographing_your_id_uses_the',
  allow: 'documentCapture.allow_camera',
  settings: 'documentCapture.open_settings',
  notNow: 'documentCapture.not_now',
  starting: 'documentCapture.starting_the_camera',
} as const;

function open() {
  const gate = newCameraGate();
  return { gate, capture: createDocumentCapture(gate, idCheckAvailable) };
}

/** Photographs the photo page of a passport and hands the photo back once the user is content with it. */
export function DocumentCaptureScreen() {
  const { params } = useRoute<RouteProp<RootParamList, 'DocumentCapture'>>();
  const { goBack } = useStack();
  // `open` is passed, not called, so React runs it on the first render only and both objects keep
  // their identity.
  const [{ gate, capture }] = useState(open);
  const state = useSyncExternalStore(capture.subscribe, capture.get);
  const isCameraOn = useCameraGate(gate);
  useSecureScreen(true);

  useEffect(() => {
    capture.open();
    return capture.leave;
  }, [capture]);

  const use = () => {
    // Without a file the press has no effect and the screen stays. Otherwise it goes back first,
    // so a navigation made by the callback is not undone by `goBack`.
    const file = capture.accept();
    if (!file) return;
    goBack();
    params.onCaptured(file);
  };
  const step = <StepLabel step={params.step} total={params.total} />;
  return (
    <CapturePage facing="back" texts={TEXTS}>
      {state.shot ? (
        <PhotoReview shot={state.shot} step={step} onUse={use} onRetake={capture.retake} />
      ) : (
        <PassportCamera state={state} capture={capture} step={step} isActive={isCameraOn} onBack={goBack} />
      )}
    </CapturePage>
  );
}
