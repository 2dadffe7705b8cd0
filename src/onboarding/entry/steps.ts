import type { OlderFormStep } from '../olderForm/olderForm';

export type OnboardingStep = 'welcome' | 'login' | 'forgotPassword' | OlderFormStep;
