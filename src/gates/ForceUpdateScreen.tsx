import type { ViewProps } from 'react-native';
import { useT } from '#/i18n';
import { GateBadge, GateButton, GateScreen, GateText, GateTitle } from './GateScreen';
import { useUpdate } from './UpdateProvider';

/**
 * Blocks a build that is no longer supported, until a newer release record allows it again. `reader` is what its button
 * offers to a screen reader besides.
 */
export function ForceUpdateScreen({ reader }: { reader?: ViewProps }) {
  const { release, installUpdate } = useUpdate();
  const t = useT();
  return (
    <GateScreen
      footer={
        <GateButton
          label={t('forceUpdate.update_now')}
          disabled={!release?.apkUrl}
          onPress={installUpdate}
          {...reader}
        />
      }
    >
      <GateBadge icon="arrow-up-circle-outline" />
      <GateTitle>{t('forceUpdate.update_required')}</GateTitle>
      <GateText>{t('forceUpdate.a_newer_version_of_kestrava')}</GateText>
    </GateScreen>
  );
}
