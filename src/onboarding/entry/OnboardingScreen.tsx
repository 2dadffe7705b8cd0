import { useEffect, useState, useSyncExternalStore } from 'react';
import { View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { useUpdate } from '#/gates';
import { useT } from '#/i18n';
import { navigateRoot, useSecureScreen } from '#/navigation';
import { APPLICATION_PAGES } from '../application';
import { createApplication } from '../application/application';
import { FormFrame } from '../parts/FormFrame';
import { useTurnstile } from '../verification/useTurnstile';
import { resumeFrom } from '../wizard/resume';
import { createPasswordReset, createSignIn } from './entry';
import { ForgotPasswordStep } from './ForgotPasswordStep';
import { LoginStep } from './LoginStep';
import { MessagesResetWarning } from './MessagesResetWarning';
import type { OnboardingStep } from './steps';
import { WelcomeStep } from './WelcomeStep';

/** Where everybody without a session begins: to create an account, to sign in, or to set a new password. */
export function OnboardingScreen() {
  const t = useT();
  const { login, register } = useAuth();
  const { release, hasAsked } = useUpdate();
  const { host, getToken } = useTurnstile();
  const [step, goTo] = useState<OnboardingStep>('welcome');
  const [wantsAccount, setWantsAccount] = useState(false);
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
  const [application] = useState(() => createApplication({ register, goTo }));
  const state = useSyncExternalStore(application.subscribe, application.get);
  const { atStake } = useSyncExternalStore(reset.subscribe, reset.get);
  useEffect(() => application.close, [application]);
  useSecureScreen(false);

  const { detailsMessage, message } = state;
  const messages: Partial<Record<OnboardingStep, string | null>> = {
    nameEmail: detailsMessage,
    locationTerms: message && (message.key ? t(message.key) : message.text),
  };

  // Which form is the right one is known only once the release record was asked for.
  useEffect(() => {
    if (!wantsAccount || !hasAsked) return;
    setWantsAccount(false);
    if (release?.signupV2Enabled) navigateRoot('SignupV2');
    else goTo('nameEmail');
  }, [wantsAccount, hasAsked, release]);

  const drawStep = () => {
    switch (step) {
      case 'welcome':
        return (
          <WelcomeStep
            isOpening={wantsAccount}
            onCreateAccount={() => setWantsAccount(true)}
            onLogIn={() => {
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
              reset.begin(signIn.get().email);
              goTo('forgotPassword');
            }}
            onBack={() => goTo('welcome')}
          />
        );
      case 'forgotPassword':
        return <ForgotPasswordStep reset={reset} onBack={() => goTo('login')} />;
      default: {
        const Page = APPLICATION_PAGES[step];
        return <Page state={state} application={application} goTo={goTo} />;
      }
    }
  };

  return (
    <View style={{ flex: 1 }}>
      <View
        style={{ flex: 1 }}
        aria-hidden={atStake !== null}
        importantForAccessibility={atStake ? 'no-hide-descendants' : 'auto'}
      >
        <FormFrame host={host} page={step} message={messages[step]}>
          {drawStep()}
        </FormFrame>
      </View>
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
