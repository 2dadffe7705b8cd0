import { forgotPassword } from '#/api/auth';
import { type MessagesBackupSummary, readBackupState } from '#/api/backupState';
import { answerOf } from '#/api/outcome';
import { createFormState } from '../formState';
import { isEmail, type Message } from '../rules';

interface ResetState {
  email: string;
  busy: boolean;
  message: Message | null;
  isSent: boolean;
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
    isSent: false,
    atStake: null,
  });

  async function doSendResetLink() {
    set({ atStake: null });
    await run(async () => {
      await answerOf(forgotPassword(get().email.trim(), await getToken()));
      set({ isSent: true });
    });
  }

  return {
    get,
    subscribe,
    begin: (email: string) => set({ email, isSent: false, message: null }),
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
