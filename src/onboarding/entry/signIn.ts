import { type AuthResult, isSignupResume } from '#/api/auth';
import { codeFromError, errorMessage } from '../errors';
import { createFormState } from '../formState';
import type { Message } from '../rules';

interface SignInState {
  email: string;
  password: string;
  busy: boolean;
  message: Message | null;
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
        if (!isSignupResume(answer)) return;
        set({ password: '' });
        resumeSignup(answer);
      }, explain);
    },
  };
}

export type SignIn = ReturnType<typeof createSignIn>;
