import { useRef } from 'react';
import type { TextInput } from 'react-native';
import { useT } from '#/i18n';
import { ActionButton } from '#/ui/parts/ActionButton';
import { TextLink } from '#/ui/parts/TextLink';
import { Choices } from '../../parts/Choices';
import { EmailField, FormField } from '../../parts/FormField';
import { FormPage } from '../../parts/FormPage';
import { SmallText } from '../../parts/SmallText';
import { faultOf, type PageProps } from '../page';
import { GENDER_OPTIONS } from '../rules';
import { StepDots } from '../StepDots';

export function AboutYouPage({ state, signup }: PageProps) {
  const t = useT();
  const email = useRef<TextInput>(null);
  const password = useRef<TextInput>(null);
  const dateOfBirth = useRef<TextInput>(null);
  return (
    <FormPage
      steps={<StepDots current={1} />}
      title={t('signupV2.about_you')}
      text={t('signupV2.about_you_private')}
      actions={
        <>
          <SmallText>{t('signupV2.legal_never_shown')}</SmallText>
          <ActionButton label={t('signupV2.continue')} onPress={signup.continueAboutYou} />
          <TextLink label={t('signupV2.back')} onPress={signup.exit} />
        </>
      }
    >
      {state.resumeFailed && <ActionButton label={t('signupV2.retry')} tone="neutral" onPress={signup.retryResume} />}
      <FormField
        label={t('signupV2.legal_name')}
        icon="person-outline"
        placeholder={t('signupV2.legal_name_ph')}
        autoCapitalize="words"
        autoComplete="name"
        value={state.legalName}
        onChangeText={(legalName) => signup.answer({ legalName })}
        fault={faultOf(state, 'legalName')}
        next={email}
      />
      <EmailField
        label={t('signupV2.email')}
        value={state.email}
        onChangeText={(text) => signup.answer({ email: text })}
        fault={faultOf(state, 'email')}
        input={email}
        next={password}
      />
      <FormField
        label={t('signupV2.password')}
        icon="lock-closed-outline"
        placeholder={t('signupV2.password_ph')}
        isPassword
        autoComplete="new-password"
        value={state.password}
        onChangeText={(text) => signup.answer({ password: text })}
        fault={faultOf(state, 'password')}
        input={password}
        next={dateOfBirth}
      />
      <FormField
        label={t('signupV2.dob')}
        icon="calendar-outline"
        placeholder="YYYY-MM-DD"
        // The phone's own pad for digits that has the "-" and the blank too.
        keyboardType="phone-pad"
        value={state.dateOfBirth}
        onChangeText={(text) => signup.answer({ dateOfBirth: text })}
        fault={faultOf(state, 'dateOfBirth')}
        input={dateOfBirth}
      />
      <Choices
        label={t('signupV2.gender')}
        options={GENDER_OPTIONS.map(({ value, label }) => ({ value, label: t(label) }))}
        chosen={state.gender}
        onChoose={(gender) => signup.answer({ gender })}
      />
    </FormPage>
  );
}
