import { StyleSheet, Text, View } from 'react-native';
import { inBackground } from '#/base/inBackground';
import { useT } from '#/i18n';
import { openAddress, PRIVACY_POLICY_URL, TERMS_URL } from '#/ui/links';
import { colors, spacing } from '#/ui/theme';
import { useDisclaimer } from './DisclaimerProvider';
import { GateBadge, GateButton, GateLink, GatePoints, GateScreen, GateTitle } from './GateScreen';

const POINTS = [
  'This app is strictly for adults aged 18 and over.',
  'It is built for verified adult-industry professionals.',
  'Identity verification is required. Submitting false or fraudulent ID is treated as attempted fraud and will result in a permanent ban and may be reported.',
  'By continuing you confirm you are 18 or over and accept our Terms of Service and Privacy notice.',
];

/** Has to be accepted before the app can be used, signed in or not. */
export function DisclaimerScreen() {
  const { accept } = useDisclaimer();
  const t = useT();
  return (
    <GateScreen
      footer={<GateButton label={t('disclaimer.i_confirm_and_accept')} onPress={() => inBackground(accept())} />}
    >
      <GateBadge icon="shield-checkmark-outline" />
      <GateTitle>{t('disclaimer.kestrava_18_only')}</GateTitle>
      <GatePoints points={POINTS} />
      <View style={styles.links}>
        <GateLink label={t('disclaimer.terms_of_service')} onPress={() => openAddress(TERMS_URL)} />
        <Text style={styles.between}>|</Text>
        <GateLink label={t('disclaimer.privacy_policy')} onPress={() => openAddress(PRIVACY_POLICY_URL)} />
      </View>
    </GateScreen>
  );
}

const styles = StyleSheet.create({
  links: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', marginTop: spacing.lg },
  between: { color: colors.textMuted },
});
