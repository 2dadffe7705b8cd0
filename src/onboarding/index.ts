import { plainPage } from '#/ui/plainPage';

export { OnboardingScreen } from './OnboardingScreen';
export const SignupV2Screen = plainPage('SignupV2');
export const DocumentCaptureScreen = plainPage('DocumentCapture');
export const LivenessCaptureScreen = plainPage('LivenessCapture');
