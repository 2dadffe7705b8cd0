import { type AuthResult, forgotPassword, isSignupResume } from '#/api/auth';
import { type MessagesBackupSummary, readBackupState } from '#/api/backupState';
import { codeFromError, errorMessage } from '../errors';
import { createFormState } from '../formState';
import { isEmail, type Message } from '../rules';

interface SignInState {
  email: string;
  password: string;
  busy: boolean;
  message: Message | null;
}

interface ResetState {
  email: string;
  busy: boolean;
  message: Message | null;
  isSent: boolean;
  /** A backup of the messenger's that the reset would cost the user: they are warned first. */
  atStake: MessagesBackupSummary | null;
}

interface Surroundings {
  login(email: string, password: string, verify: () => Promise<string | null>): Promise<AuthResult>;
  /** Proves that a person is asking; without a token the back end decides. */
  getToken(): Promise<string | null>;
  resumeSignup(answer: AuthResult): void;
  goTo(step: 'login' | 'pending'): void;
}

/** Sign-in. A session that it starts moves the app on by itself. */
export function createSignIn({ login, getToken, resumeSignup, goTo }: Surroundings) {
  const { get, set, subscribe, run } = createFormState<SignInState>({
    email: '',
    password: '',
    busy: false,
    message: null,
  });

  function explain(error: unknown): Message | null {
    if (codeFromError(error) !== 'APPLICATION_PENDING') return { text: errorMessage(error) };
    goTo('pending');
    return null;
  }

  return {
    get,
    subscribe,
    answer: (answers: Partial<Pick<SignInState, 'email' | 'password'>>) => set(answers),
    async handleLogin() {
      const { email, password } = get();
      if (!email.trim() || !password) return set({ message: { key: 'onboarding.please_enter_your_email_and' } });
      await run(async () => {
        const answer = await login(email.trim(), password, getToken);
        if (isSignupResume(answer)) resumeSignup(answer);
      }, explain);
    },
  };
}

/** The way to a new password. */
export function createPasswordReset({ getToken, goTo }: Pick<Surroundings, 'getToken' | 'goTo'>) {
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
      await forgotPassword(get().email.trim(), await getToken());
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

export type SignIn = ReturnType<typeof createSignIn>;
export type PasswordReset = ReturnType<typeof createPasswordReset>;
