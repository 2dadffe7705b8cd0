import { useT } from '#/i18n';
import { GateBadge, GateButton, GateScreen, GateText, GateTitle } from './GateScreen';
import { useUpdate } from './UpdateProvider';

/** Blocks a build that is no longer supported, until a newer release record allows it again. */
export function ForceUpdateScreen() {
  const { release, installUpdate } = useUpdate();
  const t = useT();
  return (
    <GateScreen
      footer={<GateButton label={t('forceUpdate.update_now')} disabled={!release?.apkUrl} onPress={installUpdate} />}
    >
      <GateBadge icon="arrow-up-circle-outline" />
      <GateTitle>{t('forceUpdate.update_required')}</GateTitle>
      <GateText>{t('forceUpdate.a_newer_version_of_kestrava')}</GateText>
    </GateScreen>
  );
}
