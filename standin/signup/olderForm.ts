/*
 * Handles the sign-up form that arrives complete in one call, and the check of a handle while it
 * is being typed. Registration reads the applicant, then requires both uploads and the terms, and
 * adds the account only after all of these have passed. It goes straight to a pending account,
 * without an Application; one is opened later if a review needs it.
 */
import { fields, flagField, optionalText } from '../body.ts';
import { handleStatus } from '../handles.ts';
import { type Call, type Routes, refuse } from '../http.ts';
import type { World } from '../world.ts';
import { readApplicant } from './applicant.ts';
import type { Applications } from './applications.ts';
import type { Evidence } from './evidence.ts';

/**
 * Counts as a repeat only while the account is pending and the password is the same. Any other
 * call goes on to the full checks, which refuse a handle or address in use.
 */
function isRepeated(call: Call, { people }: World): boolean {
  const { email, password } = fields(call);
  const person = typeof email === 'string' ? people.byEmail(email) : undefined;
  return person?.status === 'pending' && person.password === password;
}

/** The older sign-up form, which is sent in one call. */
export const olderFormRoutes = (world: World, applications: Applications, evidence: Evidence): Routes => ({
  'GET /auth/username-available': ({ query }) => {
    const status = handleStatus(query.get('username') ?? '', world.people);
    return status === 'available' ? { available: true } : { available: false, reason: status };
  },

  'POST /auth/register': (call) => {
    // The answer to the first call may have been lost.
    if (isRepeated(call, world)) return { status: 'pending' };
    const applicant = readApplicant(call, world);
    const { evidenceRef, livenessRef } = fields(call);
    evidence.require(evidenceRef, 'id_document');
    evidence.require(livenessRef, 'liveness');
    if (!flagField(call, 'termsAccepted')) refuse(400, 'TERMS_REQUIRED', 'Please accept the terms.');
    const marketingConsent = flagField(call, 'marketingConsent');
    const person = applications.addPerson(call, applicant, optionalText(call, 'phoneNumber', 30) ?? null);
    // Set afterwards because addPerson takes only the applicant and the phone number.
    person.marketingConsent = marketingConsent;
    return { status: 'pending' };
  },
});
