/*
 * Turns each step of the sign-up into one request to the server. `start` takes no token and
 * answers with the one that the later steps need; those go through `call`, which puts it in a
 * header. The terms versions and the report of a failed verification go without a token too. No
 * errors are caught here, so callers have to handle them.
 */
import type { ResumeAnswer, SignupProgress } from '#/api/auth';
import { apiRequest } from '#/api/client';

/** The current version of each document, as the server gives it. */
export interface TermsVersions {
  /**
   * The versions stay opaque: `termsAccept` takes them as unknown too, so nothing here reads or
   * compares them.
   */
  terms_of_use: unknown;
  privacy_policy: unknown;
  code_of_conduct: unknown;
}

interface StartBody {
  workingName: string;
  username: string;
  email: string;
  password: string;
  dateOfBirth: string;
  legalName: string;
  gender: string | null;
  language: string;
}

/**
 * Carries references as strings, not the files themselves, so both must exist before this step is
 * called.
 */
interface EvidenceBody {
  method: 'photo_id';
  evidenceRef: string;
  livenessRef: string;
}

/** A call of the sign-up API, authorised by the sign-up's own token. */
const call = <Answer = unknown>(step: string, token: string, method = 'GET', body?: object) =>
  apiRequest<Answer>(`/auth/signup/${step}`, { method, body, headers: { 'X-Signup-Token': token } });

/**
 * The body may be left out, as `finalize` does; the request is a POST all the same.
 */
const post = <Answer = unknown>(step: string, token: string, body?: object) => call<Answer>(step, token, 'POST', body);

export const signupApi = {
  start: (body: StartBody) =>
    apiRequest<{ signupToken: string; progress?: SignupProgress }>('/auth/signup/start', { method: 'POST', body }),
  // Two tokens travel here: the sign-up's in the header, the verification's in the body.
  emailRequest: (token: string, turnstileToken: string) => post('email/request', token, { turnstileToken }),
  emailVerify: (token: string, code: string) =>
    post<{ email_verified?: boolean } | null>('email/verify', token, { code }),
  phoneRequest: (token: string, phone: string, turnstileToken: string) =>
    post('phone/request', token, { phone, turnstileToken }),
  phoneVerify: (token: string, code: string) =>
    post<{ phone_confirmed?: boolean } | null>('phone/verify', token, { code }),
  evidence: (token: string, body: EvidenceBody) => post<{ progress?: SignupProgress } | null>('evidence', token, body),
  termsVersions: () => apiRequest<TermsVersions>('/auth/signup/terms-versions'),
  termsAccept: (token: string, documents: { document: string; version: unknown }[]) =>
    post('terms/accept', token, { documents }),
  finalize: (token: string) => post('finalize', token),
  resume: (token: string) => call<ResumeAnswer>('resume', token),
  status: (token: string) => call('status', token),
  reportTurnstileFailure: (reason: string, platform: string) =>
    apiRequest('/auth/signup/turnstile-failure', { method: 'POST', body: { reason, platform } }),
};
