import { scriptedCapture } from './scriptedCapture';

export { OnboardingScreen } from './entry/OnboardingScreen';
export type { SignupResume } from './wizard/resume';
export { SignupV2Screen } from './wizard/SignupV2Screen';

const PIXEL = 'R0lGODlhAQABAIAAAORWbgAAACH5BAAAAAAALAAAAAABAAEAAAICRAEAOw==';
export const DocumentCaptureScreen = scriptedCapture('DocumentCapture', {
  uri: `data:image/gif;base64,${PIXEL}`,
  type: 'image/jpeg',
  fileName: 'passport.jpg',
});
export const LivenessCaptureScreen = scriptedCapture('LivenessCapture', {
  uri: 'data:video/mp4;base64,AAAA',
  type: 'video/mp4',
  fileName: 'face.mp4',
  challenge: ['left', 'up', 'right'],
});
