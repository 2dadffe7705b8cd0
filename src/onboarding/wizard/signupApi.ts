/*
 * Describes the calls of the sign-up API. Plain reads return the request itself, while most calls
 * that alter the sign-up return a `Change`, which does nothing until its `send` is called. Where a
 * change has a `find`, that asks `resume` whether the server already has it, which settles a call
 * whose answer was lost. `start` yields the token that nearly all the others need.
 */
import type { ResumeAnswer, SignupProgress } from '#/api/auth';
import { apiRequest } from '#/api/client';
import { ApiError, unreadable } from '#/api/http';
import type { Change } from '#/api/outcome';

/** The current version of each document, as the server gives it. */
export interface TermsVersions {
  /**
   * The versions are only carried from `termsVersions` to `termsAccept`, and nothing here depends
   * on their form.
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

interface StartAnswer {
  signupToken: string;
  progress?: SignupProgress;
}

interface EvidenceBody {
  method: 'photo_id';
  /**
   * References from earlier uploads: this one is the passport, the next the recording. The files
   * themselves do not pass through here.
   */
  evidenceRef: string;
  livenessRef: string;
}

/** A call of the sign-up API, authorised by the sign-up's own token. */
const call = <Answer = unknown>(step: string, token: string, method = 'GET', body?: object) =>
  apiRequest<Answer>(`/auth/signup/${step}`, { method, body, headers: { 'X-Signup-Token': token } });

const post = <Answer = unknown>(step: string, token: string, body?: object) => call<Answer>(step, token, 'POST', body);

const resume = (token: string) => call<ResumeAnswer>('resume', token);

/**
 * Lets a caller tell a mistyped code from other refusals with status 400.
 */
export const WRONG_CODE = 'CODE_WRONG';

/** A code that is wrong comes as a success; here it is a refusal. */
const verify = (token: string, path: string, code: string, answered: string, known: keyof SignupProgress): Change => ({
  async send() {
    const answer = await post<Record<string, unknown> | null>(path, token, { code });
    // Anything but a plain `true` counts as wrong, including an empty answer or a missing field.
    if (answer?.[answered] !== true) throw new ApiError(400, '', undefined, WRONG_CODE);
  },
  // The record may use another name than the answer: an e-mail code is answered with
  // `email_verified` but recorded as `email_confirmed`, hence the two separate parameters.
  find: async () => Boolean((await resume(token)).progress?.[known]),
});

export const signupApi = {
  /** Not looked up: an earlier sign-up with the same address could pass for this one, and a second does no harm. */
  start: (body: StartBody): Change<StartAnswer> => ({
    async send() {
      const answer = await apiRequest<StartAnswer | null>('/auth/signup/start', { method: 'POST', body });
      // Without a token no later step could be made, so such an answer is treated as a failure.
      if (!answer?.signupToken) throw unreadable();
      return answer;
    },
  }),
  // Has no `find`, so a lost answer leaves open whether a code went out.
  emailRequest: (token: string, turnstileToken: string): Change => ({
    send: () => post('email/request', token, { turnstileToken }),
  }),
  emailVerify: (token: string, code: string) =>
    verify(token, 'email/verify', code, 'email_verified', 'email_confirmed'),
  phoneRequest: (token: string, phone: string, turnstileToken: string): Change => ({
    send: () => post('phone/request', token, { phone, turnstileToken }),
  }),
  phoneVerify: (token: string, code: string) =>
    verify(token, 'phone/verify', code, 'phone_confirmed', 'phone_confirmed'),
  evidence: (token: string, body: EvidenceBody): Change<{ progress?: SignupProgress | null } | null> => ({
    send: () => post('evidence', token, body),
    async find() {
      const now = await resume(token);
      const { evidence_ref, liveness_ref } = now.progress ?? {};
      // Both references must match. After a refusal the record may still hold older files, and
      // those must not pass for the ones being sent. On a match the whole resume answer is
      // returned, whose `progress` serves like that of a direct answer.
      return evidence_ref === body.evidenceRef && liveness_ref === body.livenessRef && now;
    },
  }),
  termsVersions: () => apiRequest<TermsVersions>('/auth/signup/terms-versions'),
  termsAccept: (token: string, documents: { document: string; version: unknown }[]): Change => ({
    send: () => post('terms/accept', token, { documents }),
    find: async () => Boolean((await resume(token)).progress?.terms_accepted),
  }),
  /** Hands the sign-up to the reviewers. */
  finalize: (token: string): Change => ({
    send: () => post('finalize', token),
    // The status shows the handover itself, so a finished one is recognised even if its answer
    // never came.
    find: async () => (await resume(token)).accountStatus === 'pending_review',
  }),
  resume,
  status: (token: string) => call('status', token),
  // Sent without the sign-up's token, so the report does not say which sign-up it belongs to.
  reportTurnstileFailure: (reason: string, platform: string) =>
    apiRequest('/auth/signup/turnstile-failure', { method: 'POST', body: { reason, platform } }),
};
