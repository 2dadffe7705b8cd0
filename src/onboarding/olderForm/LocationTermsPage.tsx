import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { openAddress, PRIVACY_POLICY_URL, TERMS_URL } from '#/ui/links';
import { ActionButton } from '#/ui/parts/ActionButton';
import { ProgressDots } from '#/ui/parts/ProgressDots';
import { TextLink } from '#/ui/parts/TextLink';
import { enteredNumber } from '#/ui/phoneNumbers';
import { themedStyles, typography } from '#/ui/theme';
import { FormField } from '../parts/FormField';
import { FormPage } from '../parts/FormPage';
import { Checkbox } from './Checkbox';
import type { PageProps } from './page';

export function LocationTermsPage({ state, form, goTo }: PageProps) {
  const t = useT();
  const styles = useStyles();
  const { termsAccepted, marketingConsent } = state;
  const agree = t('onboarding.i_agree_to_the');
  const terms = t('onboarding.terms_of_use');
  const and = t('onboarding.and');
  const privacy = t('onboarding.privacy_policy');
  const isAdult = t('onboarding.i_confirm_over_18');
  const marketing = t('onboarding.email_me_occasional_news_and');
  return (
    <FormPage
      steps={<ProgressDots total={4} current={3} />}
      title={t('onboarding.almost_there')}
      text={t('onboarding.just_a_couple_more_details')}
      actions={
        <>
          <ActionButton
            label={t('onboarding.submit_id_for_verification')}
            busy={state.busy}
            onPress={form.handleSubmitForVerification}
          />
          <TextLink isBack label={t('onboarding.back_3')} onPress={() => goTo('verify')} />
        </>
      }
    >
      <FormField
        label={t('onboarding.your_city_area')}
        icon="location-outline"
        placeholder={t('onboarding.eg_london_manchester')}
        value={state.city}
        onChangeText={(city) => form.answer({ city })}
      />
      <FormField
        label={t('onboarding.phone_number')}
        labelSuffix="(optional)"
        icon="call-outline"
        placeholder="+44 7700 900000"
        keyboardType="phone-pad"
        autoComplete="tel"
        value={state.phone}
        onChangeText={(text) => form.answer({ phone: enteredNumber(text) })}
      />
      <View style={styles.row}>
        <Checkbox
          checked={termsAccepted}
          onToggle={() => form.answer({ termsAccepted: !termsAccepted })}
          label={`${agree} ${terms} ${and} ${privacy}${isAdult}`}
        />
        <Text style={styles.text}>
          {agree}{' '}
          <Text role="link" style={styles.link} onPress={() => openAddress(TERMS_URL)}>
            {terms}
          </Text>{' '}
          {and}{' '}
          <Text role="link" style={styles.link} onPress={() => openAddress(PRIVACY_POLICY_URL)}>
            {privacy}
          </Text>
          {isAdult}
        </Text>
      </View>
      <View style={styles.row}>
        <Checkbox
          checked={marketingConsent}
          onToggle={() => form.answer({ marketingConsent: !marketingConsent })}
          label={marketing}
        />
        <Text style={styles.text}>{marketing}</Text>
      </View>
    </FormPage>
  );
}

const useStyles = themedStyles((theme) => ({
  row: { flexDirection: 'row', alignItems: 'flex-start', gap: 14 },
  text: { flex: 1, ...typography.body, lineHeight: 22, color: theme.textSecondary },
  link: { color: theme.accent, textDecorationLine: 'underline' },
}));
