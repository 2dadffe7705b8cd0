import { Text } from 'react-native';
import { useMessengerStack } from '../navigation/routes';
import { AppHeader, Button, Screen, ScrollView, SectionLabel } from '../ui/kit';
import { Card, ListItem, Note } from '../ui/kit/rows';
import { useTheme } from '../ui/ThemeProvider';
import { useT } from '../ui/text';

/** No page leads here, and nothing on it does anything. */
export function Account() {
  const { theme } = useTheme();
  const t = useT();
  const { goBack } = useMessengerStack();
  return (
    <Screen>
      <AppHeader title={t('messages.settingsDetail.account')} onBack={goBack} />
      <ScrollView contentContainerStyle={{ paddingBottom: 28 }}>
        <SectionLabel isFirst>{t('messages.settingsDetail.devices')}</SectionLabel>
        <Card>
          <ListItem
            label={t('messages.settingsDetail.this_phone')}
            sub="Active now"
            right={<Text style={{ color: theme.ok }}>●</Text>}
          />
        </Card>
        <SectionLabel>{t('messages.settingsDetail.data')}</SectionLabel>
        <Card>
          <ListItem label={t('messages.settingsDetail.message_history')} sub="Stays on this device, no cloud backup" />
        </Card>
        <SectionLabel danger>{t('messages.settingsDetail.danger_zone')}</SectionLabel>
        <Button kind="danger" label={t('messages.settingsDetail.delete_my_account')} />
        <Note>{t('messages.settingsDetail.erases_your_account_handle_keys')}</Note>
      </ScrollView>
    </Screen>
  );
}
