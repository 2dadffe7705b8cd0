/*
 * Handles the HTTP calls of a signup, from the first form to finalizing. `start` opens an
 * application and hands out its token; the later steps find that application through
 * `applications.require(call)` and write their results onto the same object, which carries the
 * state from call to call. Codes are sent and redeemed under one key, the token plus the channel,
 * so an email code and a phone code don't mix.
 */
import { choiceField, fields, textField } from '../body.ts';
import { type Routes, refuse } from '../http.ts';
import type { World } from '../world.ts';
import { readApplicant } from './applicant.ts';
import { type Applications, progressOf, resumeRecord } from './applications.ts';
import type { Codes } from './codes.ts';
import type { Evidence } from './evidence.ts';
import type { Verification } from './verification.ts';

interface Services {
  applications: Applications;
  codes: Codes;
  evidence: Evidence;
  verification: Verification;
  terms: () => Record<string, string>;
}

export function wizardRoutes(world: World, { applications, codes, evidence, verification, terms }: Services): Routes {
  return {
    'POST /auth/signup/start': (call) => {
      textField(call, 'legalName', 120);
      const application = applications.open(readApplicant(call, world));
      return { signupToken: application.token, progress: progressOf(application) };
    },

    'POST /auth/signup/email/request': (call) => {
      const { token, applicant } = applications.require(call);
      verification.require(call);
      codes.send(`${token} email`, applicant.email);
    },
    'POST /auth/signup/email/verify': (call) => {
      const application = applications.require(call);
      // Once confirmed, `||=` skips its right side: a repeated call answers true without reading
      // or redeeming a code.
      application.emailConfirmed ||= codes.redeem(`${application.token} email`, textField(call, 'code', 20));
      return { email_verified: application.emailConfirmed };
    },

    'POST /auth/signup/phone/request': (call) => {
      const application = applications.require(call);
      // Spends the verification token before the number is checked, so a retry after
      // `PHONE_INVALID` needs a fresh one.
      verification.require(call);
      const phone = textField(call, 'phone', 30);
      if (!/^\+?\d{5,15}$/.test(phone)) refuse(400, 'PHONE_INVALID', 'That is not a mobile number.');
      // A new number loses the old confirmation; otherwise `||=` in the verify step would pass it
      // without a code.
      Object.assign(application, { phone, phoneConfirmed: false });
      codes.send(`${application.token} phone`, phone);
    },
    'POST /auth/signup/phone/verify': (call) => {
      const application = applications.require(call);
      application.phoneConfirmed ||= codes.redeem(`${application.token} phone`, textField(call, 'code', 20));
      return { phone_confirmed: application.phoneConfirmed };
    },

    'POST /auth/signup/evidence': (call) => {
      const application = applications.require(call);
      const sent = fields(call);
      choiceField(call, 'method', ['photo_id']);
      // Both references are checked before either is stored, so a refusal here leaves the
      // application's evidence as it was.
      const evidenceRef = evidence.require(sent.evidenceRef, 'id_document', application.evidenceRef);
      const livenessRef = evidence.require(sent.livenessRef, 'liveness', application.livenessRef);
      applications.replaceEvidence(application, evidenceRef, livenessRef);
      return { progress: progressOf(application) };
    },

    'GET /auth/signup/terms-versions': () => terms(),
    'POST /auth/signup/terms/accept': (call) => {
      const application = applications.require(call);
      const { documents } = fields(call);
      const accepted = Array.isArray(documents) ? documents : [];
      // Goes through the current terms, not the sent list: with `{ a: '2' }` in force, an entry
      // for `a` with version '1' fails, versions '1' and '2' together pass, and entries for other
      // documents don't matter.
      const current = Object.entries(terms()).every(([document, version]) =>
        accepted.some((entry) => entry?.document === document && entry.version === version),
      );
      if (!current) refuse(409, 'TERMS_VERSION_STALE', 'The terms have changed. Please read the new version.');
      application.termsAccepted = true;
    },

    'POST /auth/signup/finalize': (call) => applications.send(call),
    'GET /auth/signup/resume': (call) => resumeRecord(applications.require(call)),
    'GET /auth/signup/status': (call) => ({ accountStatus: applications.require(call).state }),

    'POST /auth/signup/turnstile-failure': (call) => {
      world.log(`Human verification failed on ${textField(call, 'platform')}: ${textField(call, 'reason', 32)}`);
    },
  };
}
