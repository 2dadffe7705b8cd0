import type { AuthResult } from '#/api/auth';
import type { ResumeAnswer, SignupProgress } from '../signupApi';

/** An unfinished sign-up, as a sign-in that met one hands it to the wizard. */
export interface SignupResume extends Required<ResumeAnswer> {
  userId?: string;
  status: string;
}

export const resumeFrom = ({ userId, accountStatus, progress, reason, failedSteps }: AuthResult): SignupResume => ({
  userId,
  status: accountStatus ?? 'signup_incomplete',
  progress: (progress as SignupProgress) ?? {},
  accountStatus: accountStatus ?? null,
  reason: reason ?? null,
  failedSteps: (failedSteps as string[]) ?? [],
});
