/*
 * Draws the notifications page: a header that leads back, one switch and a note. The switch's
 * state lives in the component alone, so it starts as on at each mount and a flip changes nothing
 * beyond the row itself.
 */
import { useState } from 'react';
import { useMessengerStack } from '../navigation/routes';
import { AppHeader, Screen, SectionLabel } from '../ui/kit';
import { Card, Note, SwitchRow } from '../ui/kit/rows';
import { useT } from '../ui/text';

export function NotificationsSettings() {
  const t = useT();
  const { goBack } = useMessengerStack();
  // The switch has no effect: notifications are turned off in the phone's own settings.
  const [isOn, setOn] = useState(true);
  return (
    <Screen>
      <AppHeader title={t('messages.settingsDetail.notifications')} onBack={goBack} />
      <SectionLabel isFirst>{t('messages.settingsDetail.alerts')}</SectionLabel>
      <Card>
        <SwitchRow label={t('messages.settingsDetail.show_notifications')} value={isOn} onChange={setOn} />
      </Card>
      <Note>{t('messages.settingsDetail.notifications_only_ever_say_new')}</Note>
    </Screen>
  );
}
