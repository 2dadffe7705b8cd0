/*
 * Checks the two pages of personal details and starts the sign-up with them. The first page only
 * checks its answers and moves on. The second sends the answers of both, keeps the token it gets
 * back, requests the e-mail code and then opens the page for it. `explain` turns a failure into a
 * message, beside the handle's field where the handle was refused.
 */
import { answerOf, settle } from '#/api/outcome';
import { ignoreFailure } from '#/base/inBackground';
import type { TextKey } from '#/i18n';
import { codeFromError, errorMessage } from '../errors';
import { aboutYouFault, dateFrom, type FieldMessage, handleField, nameFault, usernameFrom } from './rules';
import { signupApi } from './signupApi';
import type { SignupStateStore } from './state';
import { saveSignupToken } from './token';

const HANDLE_REFUSALS = new Map<string | undefined, TextKey>([
  ['USERNAME_TAKEN', 'signupV2.handle_taken'],
  ['USERNAME_RESERVED', 'signupV2.handle_reserved'],
  ['USERNAME_INVALID', 'signupV2.handle_invalid'],
]);

/** The two pages of details, which together start the sign-up on the server. */
export function createDetails(
  { get, set, run }: SignupStateStore,
  language: string,
  requestEmail: (signupToken: string) => Promise<void>,
) {
  function explain(error: unknown): FieldMessage {
    // The map accepts undefined as a key, so an error without a code simply finds nothing.
    const refusal = HANDLE_REFUSALS.get(codeFromError(error));
    if (refusal) return { key: refusal, field: handleField(get()) };
    return codeFromError(error) === 'UNDER_18' ? { key: 'signupV2.under_18' } : { text: errorMessage(error) };
  }

  return {
    continueAboutYou() {
      const message = aboutYouFault(get());
      // An empty message is written as well, which clears the fault of an earlier try.
      set(message ? { message } : { message, step: 'nameHandle' });
    },

    async startSignup() {
      // One snapshot serves the check, the request and the store afterwards; a fresh `get()` after
      // the wait could hold newer typing.
      const answers = get();
      const message = nameFault(answers);
      if (message) return set({ message });
      const details = {
        workingName: answers.workingName.trim(),
        username: usernameFrom(answers),
        email: answers.email.trim(),
        password: answers.password,
        dateOfBirth: dateFrom(answers.dateOfBirth),
        legalName: answers.legalName.trim(),
        gender: answers.gender,
        language,
      };
      await run(async () => {
        const { signupToken, progress } = await answerOf(settle(signupApi.start(details)));
        set({
          // What was sent, in case the user has gone back meanwhile and changed it.
          email: answers.email,
          workingName: answers.workingName,
          // Only the server needs it.
          password: '',
          signupToken,
          progress: progress ?? { username_ok: true },
          resumeFailed: false,
        });
        // A token that could not be saved does not stop the sign-up, which goes on with the one in
        // the store.
        await saveSignupToken(signupToken).catch(ignoreFailure);
        // The code page waits until this request has ended. A failed one opens it too, because the
        // failure is kept in the state and not thrown.
        await requestEmail(signupToken);
        set({ step: 'emailCode' });
      }, explain);
    },
  };
}
