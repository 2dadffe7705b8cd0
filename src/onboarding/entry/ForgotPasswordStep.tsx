/*
 * Draws the password reset request in two views: a form for the e-mail address, and a confirmation
 * once a link has been sent. Text and presses go to the reset store, whose changes draw the page
 * again.
 */
import { useSyncExternalStore } from 'react';
import { useT } from '#/i18n';
import { ActionButton } from '#/ui/parts/ActionButton';
import { TextLink } from '#/ui/parts/TextLink';
import { EmailField } from '../parts/FormField';
import { FormPage } from '../parts/FormPage';
import { Lockup } from '../parts/Lockup';
import { MessageBanner } from '../parts/MessageBanner';
import type { PasswordReset } from './passwordReset';

export function ForgotPasswordStep({ reset, onBack }: { reset: PasswordReset; onBack(): void }) {
  const t = useT();
  // Both functions are passed without their object, so they must not rely on `this`, and `get`
  // must return the same object until something changes, or React keeps rendering.
  const { email, busy, message, sentTo } = useSyncExternalStore(reset.subscribe, reset.get);
  // The confirmation names the address kept in `sentTo`, not the field's current text.
  if (sentTo) {
    return (
      <FormPage
        isStatus
        top={<Lockup size={96} />}
        title={t('onboarding.check_your_email')}
        text={t('onboarding.reset_link_sent', { email: sentTo })}
        actions={<TextLink isBack label={t('onboarding.back_to_login')} onPress={onBack} />}
      />
    );
  }
  return (
    <FormPage
      isCentred
      top={<Lockup size={96} />}
      title={t('onboarding.reset_your_password')}
      text={t('onboarding.enter_your_account_email_and')}
      actions={
        <>
          <ActionButton label={t('onboarding.send_reset_link')} busy={busy} onPress={reset.handleForgotPassword} />
          <TextLink isBack label={t('onboarding.back_to_login_2')} onPress={onBack} />
        </>
      }
    >
      <MessageBanner message={message} />
      <EmailField
        label={t('onboarding.email_address_3')}
        value={email}
        onChangeText={reset.answer}
        onSubmitEditing={reset.handleForgotPassword}
      />
    </FormPage>
  );
}
