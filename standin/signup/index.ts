/*
 * Puts the sign-up back end together from its parts and adds the control calls that tests and
 * reviewers use. One set of stores is made per world and handed to the route groups, so that a
 * code, an upload or a sign-up made by one call is found by the next. A reset has to empty all of
 * them and bring back the first versions of the terms.
 */
import type { CreateBackEnd } from '../backEnd.ts';
import { choiceField, fields, optionalText, textField } from '../body.ts';
import { refuse } from '../http.ts';
import { Applications, type FailedStep } from './applications.ts';
import { Codes } from './codes.ts';
import { Evidence } from './evidence.ts';
import { olderFormRoutes } from './olderForm.ts';
import { PasswordReset } from './passwordReset.ts';
import { signInRoutes } from './signIn.ts';
import { Verification } from './verification.ts';
import { wizardRoutes } from './wizard.ts';

const TERMS = { terms_of_use: '2026-03', privacy_policy: '2026-03', code_of_conduct: '2026-01' };

/** The calls that need no session: sign-in, both sign-up forms and the password reset. */
export const createSignup: CreateBackEnd = (world) => {
  const applications = new Applications(world);
  const codes = new Codes(world);
  const evidence = new Evidence();
  const verification = new Verification(world);
  const passwordReset = new PasswordReset(world, verification);
  // Replaced as a whole when new versions arrive. The wizard therefore gets a function that reads
  // it, as a plain value would stay at the versions of the start.
  let terms: Record<string, string> = TERMS;

  return {
    prefix: '',
    reset() {
      for (const part of [applications, codes, evidence, verification, passwordReset]) part.reset();
      terms = TERMS;
    },
    routes: {
      ...signInRoutes(world, applications, verification),
      ...wizardRoutes(world, { applications, codes, evidence, verification, terms: () => terms }),
      ...olderFormRoutes(world, applications, evidence),
      ...verification.routes(),
      ...evidence.routes(),
      ...passwordReset.routes(),
    },
    control: {
      ...verification.control(),

      /** The codes sent so far, the latest last. */
      'GET /codes': () => codes.sent,

      /** New versions of the documents that people accept. */
      'POST /terms': (call) => {
        // Merges into a new object, so documents that aren't named keep their version and TERMS
        // stays intact for the reset. Sending only a `privacy_policy` changes that one of the
        // three.
        terms = { ...terms, ...(fields(call) as Record<string, string>) };
        return terms;
      },

      'POST /account': (call) => {
        const person = world.people.byUsername(textField(call, 'username'));
        if (!person) return refuse(404, 'NOT_FOUND', 'There is no such person.');
        // Anything but a list counts as no failed steps. A rejection without them can't be
        // reopened by new evidence.
        const { failedSteps } = fields(call);
        applications.review(
          person,
          choiceField(call, 'status', ['approved', 'pending', 'rejected']),
          optionalText(call, 'reason') ?? null,
          Array.isArray(failedSteps) ? (failedSteps as FailedStep[]) : [],
        );
      },
    },
  };
};
