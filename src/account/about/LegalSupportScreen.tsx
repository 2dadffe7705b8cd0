import { useT } from '#/i18n';
import { useStack } from '#/navigation';
import {
  FEEDBACK_EMAIL,
  openAddress,
  openFeedbackEmail,
  openSupportEmail,
  PRIVACY_POLICY_URL,
  SUPPORT_EMAIL,
  TERMS_URL,
} from '#/ui/links';
import { SettingsListScreen, SettingsRow } from '#/ui/settings';

export function LegalSupportScreen() {
  const t = useT();
  const { goBack } = useStack();
  return (
    <SettingsListScreen title={t('account.legal_support')} onBack={goBack}>
      <SettingsRow
        icon="document-text-outline"
        label={t('account.privacy_policy')}
        trailing="open"
        onPress={() => openAddress(PRIVACY_POLICY_URL)}
      />
      <SettingsRow
        icon="document-text-outline"
        label={t('account.terms_of_use')}
        trailing="open"
        onPress={() => openAddress(TERMS_URL)}
      />
      <SettingsRow
        icon="mail-outline"
        label={t('account.contact_support')}
        value={SUPPORT_EMAIL}
        trailing="open"
        onPress={openSupportEmail}
      />
      <SettingsRow
        icon="chatbox-ellipses-outline"
        label={t('account.suggestions_and_feedback')}
        value={FEEDBACK_EMAIL}
        trailing="open"
        onPress={openFeedbackEmail}
      />
    </SettingsListScreen>
  );
}
