/*
 * Turns the body of a sign-up call into an Applicant, or refuses the call at the first thing that
 * is wrong. Format checks run first, then the age check, and last the look-up of the handle and
 * the e-mail address among the accounts. That look-up is also exported by itself, because it
 * reserves nothing and has to be repeated when a sign-up that was begun earlier is sent in.
 */
import { birthDateProblem } from '../birthDate.ts';
import { choiceField, optionalText, textField } from '../body.ts';
import { handleStatus } from '../handles.ts';
import { type Call, refuse } from '../http.ts';
import type { Person } from '../people.ts';
import type { World } from '../world.ts';

const GENDERS = ['female', 'male', 'trans_woman', 'trans_man'];
const LANGUAGES = ['en', 'pt', 'es', 'th'];
/**
 * Has an entry for each handle status except `available`, since requireFree uses the status as the
 * key. A new status needs an entry here too.
 */
const HANDLE_REFUSALS = {
  taken: ['USERNAME_TAKEN', 'That username is already taken.'],
  reserved: ['USERNAME_RESERVED', 'That username is reserved.'],
  invalid: ['USERNAME_INVALID', 'That username is not a valid format.'],
} as const;

export type Applicant = Pick<Person, 'workingName' | 'username' | 'email' | 'password' | 'language'> & {
  dateOfBirth: string;
};

/** What both ways to apply ask about a person. */
export function readApplicant(call: Call, world: World): Applicant {
  // The name and e-mail address are trimmed, while the password is kept exactly as typed. Without
  // a language the result is 'en'.
  const applicant = {
    workingName: textField(call, 'workingName', 60).trim(),
    username: textField(call, 'username', 64),
    email: textField(call, 'email', 200).trim(),
    password: textField(call, 'password', 200),
    dateOfBirth: textField(call, 'dateOfBirth', 20),
    language: optionalText(call, 'language') ? choiceField(call, 'language', LANGUAGES) : 'en',
  };
  // Checked only: the gender is not part of the result, so nothing after this can read it.
  choiceField(call, 'gender', GENDERS);
  if (!/^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(applicant.email))
    refuse(400, 'EMAIL_INVALID', 'That is not an email address.');
  if (applicant.password.length < 8) refuse(400, 'PASSWORD_TOO_SHORT', 'Use at least 8 characters.');
  const problem = birthDateProblem(applicant.dateOfBirth, world.clock);
  // Has to come before the general case below, which would answer 400 for this problem as well.
  if (problem === 'UNDER_18') refuse(403, problem, 'You must be 18 or over to join.');
  if (problem) refuse(400, problem, "That date of birth isn't valid.");
  requireFree(applicant, world);
  return applicant;
}

/** Refuses a handle or an e-mail address that an account has. */
export function requireFree({ username, email }: Applicant, { people }: World) {
  const status = handleStatus(username, people);
  if (status !== 'available') {
    const [code, message] = HANDLE_REFUSALS[status];
    refuse(409, code, message);
  }
  if (people.byEmail(email)) refuse(409, 'EMAIL_IN_USE', 'There is an account with this email address already.');
}
