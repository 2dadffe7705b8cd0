import { useT } from '#/i18n';
import { AppButton } from '#/ui/kit';
import { TextLink } from '#/ui/parts/TextLink';
import { enteredNumber } from '#/ui/phoneNumbers';
import { CodeField } from '../../parts/CodeField';
import { Field } from '../../parts/Field';
import { FormPage } from '../../parts/FormPage';
import { faultOf, type PageProps } from '../page';
import { StepDots } from '../StepDots';

export function MobilePage({ state, signup }: PageProps) {
  const t = useT();
  const { busy, phoneCodeSent } = state;
  return (
    <FormPage
      steps={<StepDots current={4} />}
      title={t('signupV2.your_mobile')}
      text={t('signupV2.text_you_a_code')}
      actions={
        phoneCodeSent ? (
          <>
            <AppButton label={t('signupV2.confirm')} loading={busy} onPress={signup.verifyPhone} />
            <TextLink label={t('signupV2.send_new_code')} disabled={busy} onPress={signup.requestPhone} />
          </>
        ) : (
          <AppButton label={t('signupV2.send_code')} loading={busy} onPress={signup.requestPhone} />
        )
      }
    >
      <Field
        label={t('signupV2.mobile')}
        icon="call-outline"
        placeholder="+44 7700 900123"
        keyboardType="phone-pad"
        autoComplete="tel"
        autoFocus={!phoneCodeSent}
        value={state.phone}
        onChangeText={(text) => signup.answer({ phone: enteredNumber(text) })}
        fault={faultOf(state, 'phone')}
      />
      {phoneCodeSent && (
        <CodeField
          label={t('signupV2.code_we_texted')}
          value={state.phoneCode}
          onChange={(phoneCode) => signup.answer({ phoneCode })}
          onSubmit={signup.verifyPhone}
          fault={faultOf(state, 'phoneCode')}
        />
      )}
    </FormPage>
  );
}
