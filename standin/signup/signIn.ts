/*
 * Decides what a person with an e-mail address and a password gets to see. Someone with a matching
 * account is signed in, told to wait, told that the account is closed, or led back into a rejected
 * sign-up. Without a match, the same credentials may still belong to a sign-up that was never sent
 * in, which is then resumed.
 */
import { textField } from '../body.ts';
import { type Routes, refuse } from '../http.ts';
import { signedIn } from '../main-api/profile.ts';
import type { World } from '../world.ts';
import { type Application, type Applications, resumeRecord } from './applications.ts';
import type { Verification } from './verification.ts';

export function signInRoutes(
  { people, tokens }: World,
  applications: Applications,
  verification: Verification,
): Routes {
  // The token lets the app go on with the sign-up calls; it is no session. `userId` is undefined
  // until the sign-up has been sent in once.
  const resume = (application: Application) => ({
    resume: true,
    userId: application.person?.id,
    signupToken: application.token,
    ...resumeRecord(application),
  });

  return {
    'POST /auth/login': (call) => {
      verification.check(call);
      const email = textField(call, 'email');
      const password = textField(call, 'password');
      const person = people.byEmail(email);
      // Also true when there is no account, as undefined never equals the text that was sent. Past
      // this block `person` is therefore known to exist.
      if (person?.password !== password) {
        const unfinished = applications.unfinished(email, password);
        if (unfinished) return resume(unfinished);
        return refuse(401, 'INVALID_CREDENTIALS', 'The email address or password is not right.');
      }
      if (person.status === 'pending') refuse(403, 'APPLICATION_PENDING', 'Your application is still being reviewed.');
      if (person.status === 'closed') refuse(403, 'ACCOUNT_CLOSED', 'This account has been closed.');
      if (person.status === 'rejected') return resume(applications.of(person));
      return { ...signedIn(person, tokens.signIn(person.id)), dobRequired: !person.dateOfBirth };
    },
  };
}
