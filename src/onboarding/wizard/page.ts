import type { Answers } from './rules';
import type { Signup } from './signup';
import type { SignupState } from './state';

/** What every page of the sign-up draws from and acts on. */
export interface PageProps {
  state: SignupState;
  signup: Signup;
}

/** The message, where it is about this field. */
export const faultOf = ({ message }: SignupState, field: keyof Answers) => (message?.field === field ? message : null);
