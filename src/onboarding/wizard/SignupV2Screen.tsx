/*
 * Runs the sign-up wizard on one signup object that lives as long as the screen. The object gets
 * the verification, the camera and the way out as functions, and the screen redraws whenever its
 * state changes. It is opened with the route's parameters on mount and closed on unmount. While it
 * loads there is only a waiting sign; after that `pageFor` picks the page.
 */
import { type RouteProp, useRoute } from '@react-navigation/native';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { useLanguage } from '#/i18n';
import { navigateRoot, type RootParamList, useSecureScreen } from '#/navigation';
import { onBackPress } from '#/platform/backButton';
import { ScreenContainer } from '#/ui/frame';
import { Waiting } from '#/ui/parts/Waiting';
import { FormFrame } from '../parts/FormFrame';
import { useTurnstile } from '../verification/useTurnstile';
import { pageFor } from './pages';
import { createSignup } from './signup';

/** Creates an account in eight steps, or goes on with one that was begun. */
export function SignupV2Screen() {
  const { params } = useRoute<RouteProp<RootParamList, 'SignupV2'>>();
  const { lang, t } = useLanguage();
  const { host, getResult } = useTurnstile();
  // The initialiser runs once, so a later change of language does not reach the signup object.
  const [signup] = useState(() =>
    createSignup({
      language: lang,
      getResult,
      openCapture: navigateRoot,
      exit: () => navigateRoot('Onboarding'),
    }),
  );
  const state = useSyncExternalStore(signup.subscribe, signup.get);
  useSecureScreen(true);

  // The parameters are read for the opening only: a change to them alone does not open the sign-up
  // again.
  useEffect(() => {
    signup.open(params?.resume, params?.signupToken);
    return signup.close;
  }, [signup]);

  // Leaving the wizard here would lose everything that was typed.
  const leadsBack = state.step === 'nameHandle';
  useEffect(() => {
    if (!leadsBack) return;
    return onBackPress(() => {
      signup.backToAboutYou();
      return true;
    });
  }, [signup, leadsBack]);

  // `host` is not drawn in this branch, so an attempt at verification has no page to answer it
  // until loading ends.
  if (state.loading) {
    return (
      <ScreenContainer>
        <Waiting />
      </ScreenContainer>
    );
  }
  const { message } = state;
  // This has to be a stable component: one created anew on each render would be remounted by React
  // and lose its local state.
  const Page = pageFor(state);
  return (
    <FormFrame host={host} page={state.step} message={message?.key ? t(message.key) : message?.text}>
      <Page state={state} signup={signup} />
    </FormFrame>
  );
}
