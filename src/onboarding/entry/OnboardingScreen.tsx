/*
 * Runs everything a user can do before having a session, as one screen whose `step` picks the
 * page. Sign-in, password reset and the older sign-up form each have a store made here, and these
 * move between pages through the shared `goTo`. Creating an account first passes through
 * `wantsAccount`, which waits for the release record and then opens either the new sign-up route
 * or the older form. A warning is laid over the page while a reset puts a backup at stake.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { withTimeLimit } from '#/api/http';
import { useUpdate } from '#/gates';
import { useT } from '#/i18n';
import { navigateRoot, useSecureScreen } from '#/navigation';
import { onBackPress } from '#/platform/backButton';
import { Covered } from '#/ui/reader';
import { OLDER_FORM_PAGES } from '../olderForm';
import { createOlderForm } from '../olderForm/olderForm';
import { FormFrame } from '../parts/FormFrame';
import { useTurnstile } from '../verification/useTurnstile';
import { resumeFrom } from '../wizard/resume';
import { ForgotPasswordStep } from './ForgotPasswordStep';
import { LoginStep } from './LoginStep';
import { MessagesResetWarning } from './MessagesResetWarning';
import { createPasswordReset } from './passwordReset';
import { createSignIn } from './signIn';
import type { OnboardingStep } from './steps';
import { WelcomeStep } from './WelcomeStep';

const LONGEST_RELEASE_MS = 3000;

/** The start page without a session: create an account, sign in, or set a new password. */
export function OnboardingScreen() {
  const t = useT();
  const { login, register } = useAuth();
  const { release, readRelease } = useUpdate();
  const { host, getToken } = useTurnstile();
  const [step, goTo] = useState<OnboardingStep>('welcome');
  const [wantsAccount, setWantsAccount] = useState(false);
  // The stores are made once per mount, so what was typed outlasts a change of step. They keep the
  // functions they were given on the first render.
  const [signIn] = useState(() =>
    createSignIn({
      login,
      getToken,
      resumeSignup: (answer) =>
        navigateRoot('SignupV2', { resume: resumeFrom(answer), signupToken: answer.signupToken }),
      goTo,
    }),
  );
  const [reset] = useState(() => createPasswordReset({ getToken, goTo }));
  const [form] = useState(() => createOlderForm({ register, goTo }));
  const state = useSyncExternalStore(form.subscribe, form.get);
  const { atStake } = useSyncExternalStore(reset.subscribe, reset.get);
  useEffect(() => form.close, [form]);
  useSecureScreen(false);

  const { detailsMessage, message } = state;
  // Only these two steps show their message in the frame; the sign-in and reset pages draw their
  // own.
  const messages: Partial<Record<OnboardingStep, string | null>> = {
    nameEmail: detailsMessage?.text,
    locationTerms: message && (message.key ? t(message.key) : message.text),
  };

  // The release record says which form is in use. Without one it is read once more, and not waited for long.
  useEffect(() => {
    if (!wantsAccount) return;
    let isCurrent = true;
    const open = (record: typeof release) => {
      if (!isCurrent) return;
      setWantsAccount(false);
      if (record?.signupV2Enabled) navigateRoot('SignupV2');
      else goTo('nameEmail');
    };
    // A failed read opens the older form, just as a record without the flag does.
    if (release) open(release);
    else void withTimeLimit(LONGEST_RELEASE_MS, readRelease).then(open, () => open(null));
    // Runs when the user turns to the sign-in or a record arrives meanwhile, so a late answer
    // cannot move them or open a form twice.
    return () => {
      isCurrent = false;
    };
  }, [wantsAccount, release]);

  useEffect(() => {
    // `leave` is returned, not called: React runs it when the step changes from the sign-in or the
    // screen unmounts.
    if (step === 'login') return signIn.leave;
  }, [signIn, step]);

  // The page itself has no way on, and an approved application leads to the sign-in.
  useEffect(() => {
    if (step !== 'pending') return;
    return onBackPress(() => {
      goTo('welcome');
      // True marks the press as handled, so the default back action does not follow.
      return true;
    });
  }, [step]);

  const drawStep = () => {
    switch (step) {
      case 'welcome':
        return (
          <WelcomeStep
            isOpening={wantsAccount}
            onCreateAccount={() => setWantsAccount(true)}
            onLogIn={() => {
              // Drops a sign-up still waiting for its release record, which would otherwise pull
              // the user off the sign-in page.
              setWantsAccount(false);
              goTo('login');
            }}
          />
        );
      case 'login':
        return (
          <LoginStep
            signIn={signIn}
            onForgotPassword={() => {
              // Hands over the address already typed at the sign-in before the reset page is
              // drawn.
              reset.begin(signIn.get().email);
              goTo('forgotPassword');
            }}
            onBack={() => goTo('welcome')}
          />
        );
      case 'forgotPassword':
        return <ForgotPasswordStep reset={reset} onBack={() => goTo('login')} />;
      default: {
        const Page = OLDER_FORM_PAGES[step];
        return <Page state={state} form={form} goTo={goTo} />;
      }
    }
  };

  // The warning is a sibling of the covered part, not a child, so that it is not covered along
  // with the page.
  return (
    <View style={{ flex: 1 }}>
      <Covered by={atStake !== null} style={{ flex: 1 }}>
        <FormFrame host={host} page={step} message={messages[step]}>
          {drawStep()}
        </FormFrame>
      </Covered>
      {atStake && (
        <MessagesResetWarning
          state={atStake}
          onChangeInstead={reset.changeInstead}
          onResetAnyway={reset.doSendResetLink}
        />
      )}
    </View>
  );
}
