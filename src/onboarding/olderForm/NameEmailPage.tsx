import { useRef } from 'react';
import type { TextInput } from 'react-native';
import { useT } from '#/i18n';
import { ActionButton } from '#/ui/parts/ActionButton';
import { ProgressDots } from '#/ui/parts/ProgressDots';
import { TextLink } from '#/ui/parts/TextLink';
import { useTheme } from '#/ui/theme';
import { Choices } from '../parts/Choices';
import { EmailField, FormField, Hint } from '../parts/FormField';
import { FormPage } from '../parts/FormPage';
import type { PageProps } from './page';
import { type Details, GENDERS, HANDLE_HINTS } from './rules';

export function NameEmailPage({ state, form, goTo }: PageProps) {
  const t = useT();
  const { theme } = useTheme();
  const handle = useRef<TextInput>(null);
  const email = useRef<TextInput>(null);
  const password = useRef<TextInput>(null);
  const dateOfBirth = useRef<TextInput>(null);
  const hint = HANDLE_HINTS[state.handleStatus];
  const faultOf = (field: keyof Details) => (state.detailsMessage?.field === field ? state.detailsMessage : null);
  return (
    <FormPage
      steps={<ProgressDots total={4} current={1} />}
      title={t('onboarding.create_your_account')}
      text={t('onboarding.your_display_name_is_only')}
      actions={
        <>
          <ActionButton label={t('onboarding.continue')} onPress={form.handleContinueFromNameEmail} />
          <TextLink isBack label={t('onboarding.back')} onPress={() => goTo('welcome')} />
        </>
      }
    >
      <FormField
        label={t('onboarding.your_name')}
        icon="person-outline"
        placeholder={t('onboarding.eg_jane_example')}
        autoCapitalize="words"
        value={state.displayName}
        fault={faultOf('displayName')}
        onChangeText={(displayName) => form.answer({ displayName })}
        next={handle}
      />
      <FormField
        label={t('onboarding.choose_a_handle')}
        icon="at-outline"
        placeholder={t('onboarding.eg_janee')}
        autoCapitalize="none"
        autoCorrect={false}
        value={state.handle}
        fault={faultOf('handle')}
        onChangeText={form.typeHandle}
        hint={<Hint color={hint.color && theme[hint.color]}>{hint.text}</Hint>}
        input={handle}
        next={email}
      />
      <EmailField
        label={t('onboarding.email_address')}
        value={state.email}
        fault={faultOf('email')}
        onChangeText={(text) => form.answer({ email: text })}
        input={email}
        next={password}
      />
      <FormField
        label={t('onboarding.password')}
        icon="lock-closed-outline"
        placeholder={t('onboarding.at_least_8_characters')}
        isPassword
        autoComplete="new-password"
        value={state.password}
        fault={faultOf('password')}
        onChangeText={(text) => form.answer({ password: text })}
        input={password}
        next={dateOfBirth}
      />
      <FormField
        label={t('onboarding.date_of_birth')}
        icon="calendar-outline"
        placeholder={t('onboarding.yyyymmdd')}
        autoCapitalize="none"
        keyboardType="phone-pad"
        value={state.dateOfBirth}
        fault={faultOf('dateOfBirth')}
        onChangeText={(text) => form.answer({ dateOfBirth: text })}
        hint={<Hint>{t('onboarding.you_must_be_18_or')}</Hint>}
        input={dateOfBirth}
      />
      <Choices
        label={t('onboarding.gender')}
        options={GENDERS}
        chosen={state.gender}
        onChoose={(gender) => form.answer({ gender })}
      />
    </FormPage>
  );
}
