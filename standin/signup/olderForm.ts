import { fields, flagField, optionalText } from '../body.ts';
import { handleStatus } from '../handles.ts';
import { type Routes, refuse } from '../http.ts';
import type { World } from '../world.ts';
import { readApplicant } from './applicant.ts';
import type { Applications } from './applications.ts';
import type { Evidence } from './evidence.ts';

/** The application that is sent in one go. */
export const olderFormRoutes = (world: World, applications: Applications, evidence: Evidence): Routes => ({
  'GET /auth/username-available': ({ query }) => {
    const status = handleStatus(query.get('username') ?? '', world.people);
    return status === 'available' ? { available: true } : { available: false, reason: status };
  },

  'POST /auth/register': (call) => {
    const applicant = readApplicant(call, world);
    const { evidenceRef, livenessRef } = fields(call);
    evidence.require(evidenceRef, 'id_document');
    evidence.require(livenessRef, 'liveness');
    if (!flagField(call, 'termsAccepted')) refuse(400, 'TERMS_REQUIRED', 'Please accept the terms.');
    const person = applications.addPerson(call, applicant, optionalText(call, 'phoneNumber', 30) ?? null);
    person.marketingConsent = flagField(call, 'marketingConsent');
    return { status: 'pending' };
  },
});
