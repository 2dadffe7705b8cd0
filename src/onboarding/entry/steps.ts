import type { ApplicationStep } from '../application/application';

export type OnboardingStep = 'welcome' | 'login' | 'forgotPassword' | ApplicationStep;
