export { DocumentCaptureScreen } from './capture/DocumentCaptureScreen';
export { LivenessCaptureScreen } from './capture/LivenessCaptureScreen';
export { OnboardingScreen } from './entry/OnboardingScreen';
export { SignupV2Screen } from './wizard/SignupV2Screen';
