import type { AuthResult, SignupProgress, SignupResume } from '#/api/auth';

export const resumeFrom = ({ userId, accountStatus, progress, reason, failedSteps }: AuthResult): SignupResume => ({
  userId,
  status: accountStatus ?? 'signup_incomplete',
  progress: (progress as SignupProgress) ?? {},
  accountStatus: accountStatus ?? null,
  reason: reason ?? null,
  failedSteps: (failedSteps as string[]) ?? [],
});
