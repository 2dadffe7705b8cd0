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

  /** How often the page was left. What is answered after that leads nowhere. */
  let timesLeft = 0;

  function explain(error: unknown, isLeft: boolean): Message | null {
    if (codeFromError(error) !== 'APPLICATION_PENDING') return { text: errorMessage(error) };
    if (!isLeft) goTo('pending');
    return null;
  }

  return {
    get,
    subscribe,
    answer: (answers: Partial<Pick<SignInState, 'email' | 'password'>>) => set(answers),
    leave() {
      timesLeft += 1;
    },
    async handleLogin() {
      const { email, password } = get();
      if (!email.trim() || !password) return set({ message: { key: 'onboarding.please_enter_your_email_and' } });
      const before = timesLeft;
      const isLeft = () => timesLeft !== before;
      await run(
        async () => {
          const answer = await login(email.trim(), password, getToken);
          if (!isSignupResume(answer) || isLeft()) return;
          set({ password: '' });
          resumeSignup(answer);
        },
        (error) => explain(error, isLeft()),
      );
    },
  };
}

export type SignIn = ReturnType<typeof createSignIn>;
