import type { OnboardingStep } from '../entry/steps';
import type { Application, ApplicationState } from './application';

export interface PageProps {
  state: ApplicationState;
  application: Application;
  goTo(step: OnboardingStep): void;
}
