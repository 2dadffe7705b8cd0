/*
 * Draws the sign-in form from the state of a store it is given. Typing is written back to that
 * store, and the store's login handler does the work, so the page keeps nothing but a reference to
 * the password input. The way back and the way to a password reset are left to the parent.
 */
import { useRef, useSyncExternalStore } from 'react';
import { type TextInput, View } from 'react-native';
import { useT } from '#/i18n';
import { ActionButton } from '#/ui/parts/ActionButton';
import { TextLink } from '#/ui/parts/TextLink';
import { EmailField, FormField } from '../parts/FormField';
import { FormPage } from '../parts/FormPage';
import { Lockup } from '../parts/Lockup';
import { MessageBanner } from '../parts/MessageBanner';
import type { SignIn } from './signIn';

interface Props {
  signIn: SignIn;
  onForgotPassword(): void;
  onBack(): void;
}

export function LoginStep({ signIn, onForgotPassword, onBack }: Props) {
  const t = useT();
  // The typed text lives in the store, outside this component, so it does not vanish merely
  // because the page is unmounted. Each field sends just its own key to `answer`.
  const { email, password, busy, message } = useSyncExternalStore(signIn.subscribe, signIn.get);
  // One ref serves two fields: the e-mail field gets it as its `next`, the password field as its
  // own `input`. Both must be given the same one.
  const passwordField = useRef<TextInput>(null);
  return (
    <FormPage
      isCentred
      top={<Lockup size={96} />}
      title={t('onboarding.welcome_back')}
      text={t('onboarding.log_in_to_access_the')}
      actions={
        <>
          <ActionButton label={t('onboarding.log_in_2')} busy={busy} onPress={signIn.handleLogin} />
          <TextLink isBack label={t('onboarding.back_to_welcome_screen')} onPress={onBack} />
        </>
      }
    >
      <MessageBanner message={message} />
      <EmailField
        label={t('onboarding.email_address_2')}
        value={email}
        onChangeText={(text) => signIn.answer({ email: text })}
        next={passwordField}
      />
      <View>
        <FormField
          label={t('onboarding.password_2')}
          icon="lock-closed-outline"
          placeholder="••••••••"
          isPassword
          autoComplete="current-password"
          value={password}
          onChangeText={(text) => signIn.answer({ password: text })}
          onSubmitEditing={signIn.handleLogin}
          input={passwordField}
        />
        <TextLink label={t('onboarding.forgot_password')} align="flex-end" onPress={onForgotPassword} />
      </View>
    </FormPage>
  );
}
