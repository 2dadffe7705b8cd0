import { answerOf, settle } from '#/api/outcome';
import { ignoreFailure } from '#/base/inBackground';
import type { TextKey } from '#/i18n';
import { codeFromError, errorMessage } from '../errors';
import { aboutYouFault, dateFrom, type FieldMessage, nameFault, usernameFrom } from './rules';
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
    const refusal = HANDLE_REFUSALS.get(codeFromError(error));
    if (refusal) return { key: refusal, field: 'handleText' };
    return codeFromError(error) === 'UNDER_18' ? { key: 'signupV2.under_18' } : { text: errorMessage(error) };
  }

  /** A working name in another script gives no username, and a common one a taken one: the field for it opens. */
  function openHandleField() {
    const answers = get();
    if (answers.message?.field !== 'handleText' || !answers.useWorkingName) return;
    set({ useWorkingName: false, handleText: usernameFrom(answers) });
  }

  /** What the sign-up on the server was started with. */
  let started = '';

  return {
    continueAboutYou() {
      const message = aboutYouFault(get());
      set(message ? { message } : { message, step: 'nameHandle' });
    },

    async startSignup() {
      const answers = get();
      const message = nameFault(answers);
      if (message) {
        set({ message });
        return openHandleField();
      }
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
      const { signupToken: present, codeRequestFailed } = answers;
      if (present && started === JSON.stringify(details)) {
        set({ message: null });
        // She has gone back from the code and changed nothing: the one that was sent still counts.
        if (codeRequestFailed) await run(() => requestEmail(present));
        return set({ step: 'emailCode' });
      }
      await run(async () => {
        const { signupToken, progress } = await answerOf(settle(signupApi.start(details)));
        started = JSON.stringify(details);
        set({
          // What was sent, in case the user has gone back meanwhile and changed it.
          email: answers.email,
          workingName: answers.workingName,
          signupToken,
          progress: progress ?? { username_ok: true },
          resumeFailed: false,
          emailCode: '',
        });
        await saveSignupToken(signupToken).catch(ignoreFailure);
        await requestEmail(signupToken);
        set({ step: 'emailCode' });
      }, explain);
      openHandleField();
    },
  };
}
