import { useT } from '#/i18n';
import { ActionButton } from '#/ui/parts/ActionButton';
import { TextLink } from '#/ui/parts/TextLink';
import { enteredNumber } from '#/ui/phoneNumbers';
import { CodeField } from '../../parts/CodeField';
import { FormField } from '../../parts/FormField';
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
            <ActionButton label={t('signupV2.confirm')} busy={busy} onPress={signup.verifyPhone} />
            <TextLink label={t('signupV2.send_new_code')} disabled={busy} onPress={signup.requestPhone} />
          </>
        ) : (
          <ActionButton label={t('signupV2.send_code')} busy={busy} onPress={signup.requestPhone} />
        )
      }
    >
      <FormField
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
