import { useT } from '#/i18n';
import { useStack } from '#/navigation';
import { SettingsListScreen, SettingsRow } from '#/ui/settings';

export function AccountComingSoonScreen() {
  const t = useT();
  const { goBack, navigate } = useStack();
  return (
    <SettingsListScreen title={t('account.coming_soon')} onBack={goBack}>
      <SettingsRow icon="cube-outline" label={t('account.playroom')} onPress={() => navigate('Playroom')} />
    </SettingsListScreen>
  );
}
