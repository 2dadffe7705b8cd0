import { useT } from '#/i18n';
import { useStack } from '#/navigation';
import { openAddress, shareApp, WEBSITE_DISPLAY, WEBSITE_URL } from '#/ui/links';
import { SettingsListScreen, SettingsRow } from '#/ui/settings';

export function AboutKestravaScreen() {
  const t = useT();
  const { goBack, navigate } = useStack();
  return (
    <SettingsListScreen title={t('account.about_kestrava')} onBack={goBack}>
      <SettingsRow
        icon="globe-outline"
        label={WEBSITE_DISPLAY}
        trailing="open"
        onPress={() => openAddress(WEBSITE_URL)}
      />
      <SettingsRow icon="share-social-outline" label={t('account.share_app_link')} onPress={shareApp} />
      <SettingsRow icon="at-outline" label={t('account.follow_kestrava')} onPress={() => navigate('FollowKestrava')} />
    </SettingsListScreen>
  );
}
