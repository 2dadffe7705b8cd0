/*
 * Keeps the sign-ups in progress and moves each one between being filled in, being reviewed and
 * being rejected. A sign-up opens with a random token that later calls present, gathers
 * confirmations, evidence and consent, and becomes an account when it is sent in. The reviewer's
 * decision then updates the account and its sign-up together, and a rejection reopens just the
 * steps that failed. Accounts that came about in another way get a sign-up made for them when one
 * is first needed, so that they can go through the same rejection.
 */
import { randomBytes } from 'node:crypto';
import { DAY } from '../clock.ts';
import { type Call, refuse } from '../http.ts';
import type { Person } from '../people.ts';
import type { World } from '../world.ts';
import { type Applicant, requireFree } from './applicant.ts';

const LIFE = 60 * DAY;

export type FailedStep = 'id_document' | 'liveness';

/** A sign-up in progress. Its username and e-mail address are reserved only once it is sent in. */
export interface Application {
  token: string;
  /**
   * The first moment at which the token no longer works: a call at exactly this time is already
   * too late.
   */
  until: number;
  /**
   * A rejected sign-up goes back to `signup_incomplete` only when new evidence arrives and the
   * review had named failed steps.
   */
  state: 'signup_incomplete' | 'pending_review' | 'rejected';
  applicant: Applicant;
  emailConfirmed: boolean;
  phone: string | null;
  phoneConfirmed: boolean;
  evidenceRef?: string;
  livenessRef?: string;
  termsAccepted: boolean;
  /** Why a reviewer said no, and what has to be done again. */
  reason: string | null;
  /**
   * Set by a review and emptied as soon as the evidence is replaced.
   */
  failedSteps: FailedStep[];
  /** The account, from the first time it was sent in. */
  person?: Person;
}

export class Applications {
  private all: Application[] = [];

  constructor(private readonly world: World) {}

  reset() {
    this.all = [];
  }

  /**
   * The values in `rest` are spread last and so win over the defaults, which is how `of` opens a
   * sign-up that is already confirmed.
   */
  open(applicant: Applicant, rest: Partial<Application> = {}): Application {
    const application: Application = {
      token: randomBytes(24).toString('base64url'),
      until: this.world.clock.now() + LIFE,
      state: 'signup_incomplete',
      applicant,
      emailConfirmed: false,
      phone: null,
      phoneConfirmed: false,
      termsAccepted: false,
      reason: null,
      failedSteps: [],
      ...rest,
    };
    this.all.push(application);
    return application;
  }

  /** The sign-up that a call's `X-Signup-Token` stands for. */
  require(call: Call): Application {
    const token = call.headers['x-signup-token'];
    const application = this.all.find((one) => one.token === token);
    // An approved person's token is over as well, even if its 60 days have not passed, because
    // there is nothing left to apply for.
    const over =
      !application || application.until <= this.world.clock.now() || application.person?.status === 'approved';
    return over ? refuse(401, 'SIGNUP_TOKEN_INVALID', 'Please start again.') : application;
  }

  /** The latest unfinished sign-up with these credentials. */
  unfinished(email: string, password: string) {
    const now = this.world.clock.now();
    // Those already sent in have a person and are left out: sign-in finds them through their
    // account. The e-mail address matches in any case of letters, the password only exactly.
    return this.all.findLast(
      ({ applicant, person, until }) =>
        !person &&
        until > now &&
        applicant.email.toLowerCase() === email.trim().toLowerCase() &&
        applicant.password === password,
    );
  }

  /**
   * Finds the sign-up behind an account, or opens one for an account that has none. The new one
   * still lacks accepted terms, so it can't be sent in before that step is done.
   */
  of(person: Person): Application {
    const known = this.all.find((application) => application.person === person);
    // Accounts from the older form and the seed count as confirmed.
    const done = {
      emailConfirmed: true,
      phoneConfirmed: true,
      evidenceRef: 'on-record',
      livenessRef: 'on-record',
      person,
    };
    return known ?? this.open({ ...person, dateOfBirth: person.dateOfBirth ?? '' }, { ...done, phone: person.phone });
  }

  /** Hands a finished sign-up to the reviewers. */
  send(call: Call) {
    const application = this.require(call);
    // Sending twice is no error: the app may repeat the call when the first answer was lost, and
    // nothing changes.
    if (application.state === 'pending_review') return;
    const { emailConfirmed, phoneConfirmed, evidenceRef, livenessRef, termsAccepted, state, applicant, phone } =
      application;
    const done = emailConfirmed && phoneConfirmed && evidenceRef && livenessRef && termsAccepted;
    // A rejected sign-up is refused even if every step is done. It has to leave that state through
    // replaceEvidence first.
    if (!done || state === 'rejected') refuse(409, 'SIGNUP_INCOMPLETE', 'Some steps are still missing.');
    // Checked again because somebody else may have taken the handle since the start. After a
    // rejection the account exists and holds the handle itself, so the check would then refuse its
    // own owner.
    if (!application.person) requireFree(applicant, this.world);
    application.person ??= this.addPerson(call, applicant, phone);
    application.person.status = 'pending';
    application.state = 'pending_review';
  }

  addPerson({ headers }: Call, applicant: Applicant, phone: string | null): Person {
    // The approval is printed as a ready command, so that whoever runs the server can play the
    // reviewer from a terminal.
    const approval = JSON.stringify({ username: applicant.username, status: 'approved' });
    this.world.log(`@${applicant.username} waits for approval. To approve:`);
    this.world.log(
      `  curl -H 'content-type: application/json' -d '${approval}' http://${headers.host}/control/account`,
    );
    return this.world.people.add({ ...applicant, phone, status: 'pending', createdAt: this.world.clock.now() });
  }

  /** A reviewer's decision. */
  review(
    person: Person,
    status: 'approved' | 'pending' | 'rejected',
    reason: string | null,
    failedSteps: FailedStep[],
  ) {
    // Compares with the old status and therefore has to run before the assignment below. Approving
    // the same person twice pushes one event.
    if (status === 'approved' && person.status !== status) {
      this.world.push(person.id, { event_type: 'account.approved' });
    }
    person.status = status;
    const application = this.of(person);
    // An approved sign-up also ends up as `pending_review`, but its token is refused by then
    // because of the person's status.
    application.state = status === 'rejected' ? 'rejected' : 'pending_review';
    application.reason = reason;
    application.failedSteps = failedSteps;
    if (status !== 'rejected') return;
    // After a rejection the terms have to be accepted again, whatever failed. With failedSteps
    // ['liveness'] the liveness reference is dropped too, while the document's reference stays and
    // can be sent again.
    application.termsAccepted = false;
    if (failedSteps.includes('id_document')) application.evidenceRef = undefined;
    if (failedSteps.includes('liveness')) application.livenessRef = undefined;
    this.world.tokens.endAll(person.id);
  }

  replaceEvidence(application: Application, evidenceRef: string, livenessRef: string) {
    if (application.state === 'pending_review') refuse(409, 'ALREADY_SENT', 'Your details are being reviewed already.');
    Object.assign(application, { evidenceRef, livenessRef });
    // Reads failedSteps before they are emptied below; the other way round, no rejected sign-up
    // could ever be reopened. A rejection that names no steps stays a rejection.
    if (application.state === 'rejected' && application.failedSteps.length > 0) application.state = 'signup_incomplete';
    application.failedSteps = [];
  }
}

/** Where a sign-up stands, as the app reads it. */
export function progressOf({ emailConfirmed, phoneConfirmed, evidenceRef, livenessRef, termsAccepted }: Application) {
  // `username_ok` is fixed, since a sign-up can't open without an applicant. It is no promise that
  // the handle is still free when the sign-up is sent in.
  return {
    username_ok: true,
    email_confirmed: emailConfirmed,
    phone_confirmed: phoneConfirmed,
    evidence_ref: evidenceRef,
    liveness_ref: livenessRef,
    terms_accepted: termsAccepted,
  };
}

export const resumeRecord = (application: Application) => ({
  accountStatus: application.state,
  progress: progressOf(application),
  reason: application.reason,
  failedSteps: application.failedSteps,
});
