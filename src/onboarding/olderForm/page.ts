/*
 * Defines the props that the form's pages share.
 */
import type { OnboardingStep } from '../entry/steps';
import type { OlderForm, OlderFormState } from './olderForm';

export interface PageProps {
  state: OlderFormState;
  form: OlderForm;
  goTo(step: OnboardingStep): void;
}
