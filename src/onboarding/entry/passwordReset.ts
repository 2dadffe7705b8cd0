import { forgotPassword } from '#/api/auth';
import { type MessagesBackupSummary, readBackupState } from '#/api/backupState';
import { answerOf, settle } from '#/api/outcome';
import { createFormState } from '../formState';
import { isEmail, type Message } from '../rules';

interface ResetState {
  email: string;
  busy: boolean;
  message: Message | null;
  /** Where the link went; null until one was sent. */
  sentTo: string | null;
  /** A backup of the messenger's that the reset would cost the user: they are warned first. */
  atStake: MessagesBackupSummary | null;
}

interface Surroundings {
  /** Proves that a person is asking; without a token the back end decides. */
  getToken(): Promise<string | null>;
  goTo(step: 'login'): void;
}

/** Sends a link for a new password; warns first where the messenger's backup would be lost with the old one. */
export function createPasswordReset({ getToken, goTo }: Surroundings) {
  const { get, set, subscribe, run } = createFormState<ResetState>({
    email: '',
    busy: false,
    message: null,
    sentTo: null,
    atStake: null,
  });

  async function doSendResetLink() {
    set({ atStake: null });
    await run(async () => {
      // The field stays open meanwhile.
      const email = get().email.trim();
      await answerOf(settle(forgotPassword(email, await getToken())));
      set({ sentTo: email });
    });
  }

  return {
    get,
    subscribe,
    begin: (email: string) => set({ email, sentTo: null, message: null }),
    answer: (email: string) => set({ email }),
    async handleForgotPassword() {
      if (!isEmail(get().email)) return set({ message: { key: 'onboarding.please_enter_a_valid_email' } });
      set({ message: null });
      const backup = await readBackupState();
      if (backup?.enabled) set({ atStake: backup });
      else await doSendResetLink();
    },
    doSendResetLink,
    changeInstead() {
      set({ atStake: null });
      goTo('login');
    },
  };
}

export type PasswordReset = ReturnType<typeof createPasswordReset>;
