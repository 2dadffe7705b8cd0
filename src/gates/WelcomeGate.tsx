import { Image, type ImageSourcePropType, StyleSheet } from 'react-native';
import { type TextKey, useT } from '#/i18n';
import type { IconName } from '#/ui/frame';
import { spacing } from '#/ui/theme';
import { GateBadge, GateButton, GatePoints, GateScreen, GateTitle } from './GateScreen';
import type { WelcomeKey } from './welcomeCodes';

interface Props {
  moduleKey: WelcomeKey;
  icon: IconName;
  logo?: ImageSourcePropType;
  onAccept: () => void;
}

/** The page with a sub-app's rules, in place of the sub-app until they are accepted. */
export function WelcomeGate({ moduleKey, icon, logo, onAccept }: Props) {
  const t = useT();
  const points = [1, 2, 3, 4, 5].map((number) => t(`welcome.${moduleKey}.p${number}` as TextKey));
  return (
    <GateScreen footer={<GateButton label={t('welcome.button')} onPress={onAccept} />}>
      {logo ? <Image source={logo} style={styles.logo} /> : <GateBadge icon={icon} />}
      <GateTitle>{t(`welcome.${moduleKey}.title`)}</GateTitle>
      <GatePoints points={points} />
    </GateScreen>
  );
}

const styles = StyleSheet.create({
  logo: { alignSelf: 'center', width: 78, height: 78, borderRadius: 20, marginBottom: spacing.lg },
});
