import { appendFile } from '#/platform/files';
import { apiRequest, apiUpload } from './client';
import { ApiError } from './http';
import type { Change } from './outcome';

/** The signed-in user as the back end sends it along; members that the app does not read pass through. */
export interface CachedUser {
  id: string;
  workingName?: string;
  email?: string;
  username?: string;
  verificationStatus?: string;
  [other: string]: unknown;
}

/** What sign-in and registration answer. */
export interface AuthResult {
  accessToken?: string;
  /** Older name of the access token. */
  token?: string;
  refreshToken?: string;
  user?: CachedUser;
  dobRequired?: boolean;
  status?: string;
  /** An unfinished sign-up: no session starts, and the members below tell where it stopped. */
  resume?: boolean;
  userId?: string;
  accountStatus?: string;
  progress?: unknown;
  reason?: string;
  failedSteps?: unknown;
  signupToken?: string;
}

/** What one sign-up has done. A field that is missing, false or empty is still to do. */
export interface SignupProgress {
  username_ok?: boolean;
  email_confirmed?: boolean;
  phone_confirmed?: boolean;
  /** References of the passport photo and the face video on record. */
  evidence_ref?: string | null;
  liveness_ref?: string | null;
  terms_accepted?: boolean;
}

/** Where an unfinished sign-up stands. */
export interface ResumeAnswer {
  accountStatus?: string | null;
  progress?: SignupProgress | null;
  /** Why a reviewer said no. */
  reason?: string | null;
  /** The evidence to bring again: "id_document", "liveness". */
  failedSteps?: string[] | null;
}

/** What a sign-in hands to the sign-up wizard when it finds an unfinished sign-up. */
export interface SignupResume extends Required<ResumeAnswer> {
  userId?: string;
  status: string;
}

/** The applicant's details with the password and the references of the evidence. */
export type RegistrationBody = { email: string; password: string } & Record<string, unknown>;

export interface CapturedFile {
  uri: string;
  type: string;
  fileName: string;
}

export interface LivenessRecording extends CapturedFile {
  /** The head turns that were shown. */
  challenge: unknown;
}

type Progress = (fraction: number) => void;

const enter = async (path: string, body: object) =>
  (await apiRequest<AuthResult | null>(path, { method: 'POST', body })) ?? {};

export const login = (email: string, password: string, turnstileToken?: string | null) =>
  enter('/auth/login', { email, password, ...(turnstileToken && { turnstileToken }) });

/** Signing in tells whether it has arrived: it then waits for its review, or is an account already. */
export const register = (body: RegistrationBody): Change<AuthResult> => ({
  send: () => enter('/auth/register', body),
  async find() {
    try {
      const answer = await login(body.email, body.password);
      return !isSignupResume(answer) && answer;
    } catch (error) {
      if (error instanceof ApiError && error.code === 'APPLICATION_PENDING') return { status: 'pending' };
      if (error instanceof ApiError && error.isRefusal) return false;
      throw error;
    }
  },
});

export const logout = (refreshToken: string) => apiRequest('/auth/logout', { method: 'POST', body: { refreshToken } });

/** Sends a link for a new password. No call tells whether it is out. */
export const forgotPassword = (email: string, turnstileToken?: string | null): Change => ({
  send: () =>
    apiRequest('/auth/forgot-password', {
      method: 'POST',
      body: { email, ...(turnstileToken && { turnstileToken }) },
    }),
});

export const usernameAvailable = (username: string) =>
  apiRequest<{ available: boolean; reason?: string }>(
    `/auth/username-available?username=${encodeURIComponent(username)}`,
  );

export async function uploadIdDocument({ uri, type, fileName }: CapturedFile, onProgress?: Progress) {
  const form = new FormData();
  await appendFile(form, 'photoId', { uri, type, name: fileName });
  return apiUpload<{ evidenceRef: string }>('/auth/id-document', form, onProgress);
}

export async function uploadLiveness({ uri, type, fileName, challenge }: LivenessRecording, onProgress?: Progress) {
  const form = new FormData();
  await appendFile(form, 'liveness', { uri, type, name: fileName });
  form.append('challenge', JSON.stringify(challenge));
  return apiUpload<{ evidenceRef: string }>('/auth/liveness', form, onProgress);
}

export const accessTokenOf = ({ accessToken, token }: AuthResult) => accessToken ?? token;
export const isPendingRegister = (result: AuthResult) => result.status === 'pending';
export const isSignupResume = (result: AuthResult) => result.resume === true;
