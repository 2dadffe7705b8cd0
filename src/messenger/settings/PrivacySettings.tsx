/*
 * Lays out privacy switches in three groups: who can reach the user, this device, and calls. Read
 * receipts and screenshot protection go through `useStoredSwitch`, while call relaying is read
 * from the chat and changed by its setter. The screenshot switch also tells the native side. The
 * calls group is drawn only when the chat reports that calls are available.
 */
import { useState } from 'react';
import { secureScreen } from '#/platform/native/secureScreen';
import { useChat } from '../chat/useChat';
import { useMessengerStack } from '../navigation/routes';
import { AppHeader, Screen, ScrollView, SectionLabel } from '../ui/kit';
import { Card, Note, SwitchRow } from '../ui/kit/rows';
import { useT } from '../ui/text';
import { useStoredSwitch } from './useSwitches';

/** No page leads here. */
export function PrivacySettings() {
  const t = useT();
  const { goBack } = useMessengerStack();
  // Only the setter is taken here; the value comes from the selector below, so the switch follows
  // the chat's state and keeps no copy.
  const { setCallForceRelay } = useChat();
  const callsAvailable = useChat((chat) => chat.callsAvailable);
  const callForceRelay = useChat((chat) => chat.callForceRelay);
  const [newPeople, setNewPeople] = useState(true);
  const [unlock, setUnlock] = useState(true);
  // Shares its key with the read receipts switch in `MessagesSettings`, so both work on one
  // setting.
  const [readReceipts, setReadReceipts] = useStoredSwitch('readReceipts');
  const [protection, setProtection] = useStoredSwitch('screenshotProtection');

  return (
    <Screen>
      <AppHeader title={t('messages.settingsDetail.privacy')} onBack={goBack} />
      <ScrollView contentContainerStyle={{ paddingBottom: 28 }}>
        <SectionLabel isFirst>{t('messages.settingsDetail.who_can_reach_you')}</SectionLabel>
        <Card>
          <SwitchRow
            label={t('messages.settingsDetail.messages_from_new_people')}
            sub="Go to requests first"
            value={newPeople}
            onChange={setNewPeople}
          />
          <SwitchRow
            label={t('messages.settingsDetail.read_receipts')}
            sub="Others see when you've read"
            value={readReceipts}
            onChange={setReadReceipts}
          />
        </Card>
        <SectionLabel>{t('messages.settingsDetail.on_this_device')}</SectionLabel>
        <Card>
          <SwitchRow
            label={t('messages.settingsDetail.screenshot_protection')}
            sub="Block screenshots in the app"
            value={protection}
            onChange={(on) => {
              // Two steps are needed: this one records the choice, and the next passes it to the
              // screen in use now. Without the second, the flip itself would tell the native
              // module nothing.
              setProtection(on);
              // Where the module has no `setSecure`, the optional call does nothing and the choice
              // is still stored.
              secureScreen.setSecure?.(on);
            }}
          />
          <SwitchRow
            label={t('messages.settingsDetail.require_unlock_to_open')}
            sub="Face / fingerprint"
            value={unlock}
            onChange={setUnlock}
          />
        </Card>
        <Note>Screenshot protection is best-effort, it can't stop another phone photographing the screen.</Note>
        {callsAvailable && (
          <>
            <SectionLabel>Calls</SectionLabel>
            <Card>
              <SwitchRow
                label="Always relay calls"
                sub="Never connect directly, even with verified people"
                value={callForceRelay}
                onChange={setCallForceRelay}
              />
            </Card>
            <Note>
              Calls always relay through the server, so your IP address is never shared. With someone you've verified
              with the nine words, a call can connect directly instead. That's faster, but each of you can see the
              other's IP. Turn this on to always relay and never share your IP, even with verified people.
            </Note>
          </>
        )}
      </ScrollView>
    </Screen>
  );
}
