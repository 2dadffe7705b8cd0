/*
 * Shows the devices linked to the account and lets the user remove those other than the one in
 * hand. The screen takes its list from `useLinkedDevices` and hands each row the same `reload`;
 * while there is no list, a retry panel stands in its place. A row asks for confirmation, sends
 * the removal, then has the list loaded again, so a removed device disappears through fresh data
 * and not through a local edit.
 */
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { settle } from '#/api/outcome';
import { showSecureAlert } from '#/ui/modal';
import { typography } from '#/ui/theme';
import { useChat } from '../chat/useChat';
import type { LinkedDevice } from '../core/crypto/manager/linking';
import { useMessengerStack } from '../navigation/routes';
import { AppHeader, Lead, Screen, ScrollView } from '../ui/kit';
import { Card, ListItem } from '../ui/kit/rows';
import { NotLoaded } from '../ui/NotLoaded';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { useLang, useT } from '../ui/text';
import { DeviceIcon } from './DeviceIcon';
import { deviceName, lastUseText, percent } from './devices';
import { useLinkedDevices } from './useLinkedDevices';

/** Every device that can open the account's messages. */
export function LinkedDevices() {
  const styles = useStyles();
  const t = useT();
  const { goBack } = useMessengerStack();
  // Having a list outranks having failed: once `devices` is set the card is drawn, and the error
  // text is reached only without one. An empty array still counts as a list, and `every` is true
  // for it, so the "empty" label shows, just as it does when this device is the sole entry.
  const { value: devices, hasFailed, isLoading, reload } = useLinkedDevices();

  return (
    <Screen>
      <AppHeader title={t('messages.header.messages')} onBack={goBack} />
      <ScrollView contentContainerStyle={styles.column}>
        <Text role="heading" style={styles.title}>
          {t('messages.link.devices_title')}
        </Text>
        <Lead>{t('messages.link.devices_sub')}</Lead>
        {devices && (
          <Card>
            {devices.every(({ isThisDevice }) => isThisDevice) && <ListItem label={t('messages.link.empty')} />}
            {devices.map((device) => (
              <DeviceRow key={device.deviceId} device={device} onRemoved={reload} />
            ))}
          </Card>
        )}
        {!devices && (
          <NotLoaded
            error={hasFailed ? t('messages.shareCode.couldnt_reach_the_server_check') : null}
            retryLabel={t('messages.shareCode.try_again')}
            busy={isLoading}
            onRetry={reload}
          />
        )}
      </ScrollView>
    </Screen>
  );
}

interface RowProps {
  device: LinkedDevice;
  /** Loads the list again. */
  onRemoved(): Promise<void>;
}

function DeviceRow({ device, onRemoved }: RowProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const lang = useLang();
  const { linking } = useChat();
  // One transfer is read for the whole chat, so each row compares its `deviceId` and only the
  // matching one shows progress.
  const transfer = useChat((chat) => chat.backfillSend);
  // Undefined means that no removal is under way and the last one, if any, did not fail. A failure
  // stays on show until the next attempt sets 'running'.
  const [removal, setRemoval] = useState<'running' | 'failed'>();
  const name = deviceName(device, t);
  // A failed removal wins over sync progress, which wins over the last use.
  let sub = lastUseText(device, t, lang);
  if (removal === 'failed') sub = t('messages.shareCode.couldnt_reach_the_server_check');
  else if (transfer?.deviceId === device.deviceId) {
    // With 1 of 8 sent, `percent` gives 13.
    sub = t('messages.link.syncing_to', { device: name, pct: percent(transfer.sent, transfer.total) });
  }

  async function remove() {
    const { deviceId } = device;
    setRemoval('running');
    const { end } = await settle<unknown>({
      send: () => linking.removeLinkedDevice(deviceId),
      // Answers whether the removal took effect by looking for the id in a newly requested list,
      // whatever became of the `send` call.
      find: async () => !(await linking.linkedDevices()).some((other) => other.deviceId === deviceId),
    });
    // The list is reloaded after a failure too. Waiting for it before leaving 'running' keeps the
    // button disabled until the new list has been asked for and answered.
    await onRemoved();
    setRemoval(end === 'done' ? undefined : 'failed');
  }
  const askToRemove = () =>
    showSecureAlert(t('messages.link.remove_named', { label: name }), t('messages.link.remove_body'), [
      { text: t('messages.link.cancel'), style: 'cancel' },
      { text: t('messages.link.remove'), style: 'destructive', onPress: () => void remove() },
    ]);
  return (
    <ListItem
      icon={
        <View style={styles.well}>
          <DeviceIcon platform={device.platform} color={theme.accent} />
        </View>
      }
      label={name}
      sub={sub}
      right={
        device.isThisDevice ? (
          <Text style={styles.own}>{t('messages.link.this_device')}</Text>
        ) : (
          <Pressable
            role="button"
            aria-label={`${t('messages.link.remove')} ${name}`}
            aria-busy={removal === 'running'}
            disabled={removal === 'running'}
            onPress={askToRemove}
            style={({ pressed }) => [styles.remove, (pressed || removal === 'running') && styles.pressed]}
          >
            <Text style={styles.removeLabel}>{t('messages.link.remove')}</Text>
          </Pressable>
        )
      }
    />
  );
}

const useStyles = themedStyles((theme) => ({
  column: { flexGrow: 1, paddingBottom: 28 },
  title: { ...typography.h2, lineHeight: 30, marginHorizontal: 18, marginTop: 16, color: theme.text },
  well: {
    width: 38,
    height: 38,
    borderRadius: 19,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.surface2,
  },
  own: { ...typography.small, lineHeight: 19, color: theme.muted },
  remove: { minHeight: 44, justifyContent: 'center', paddingLeft: 10 },
  removeLabel: { ...typography.bodyBold, lineHeight: 22, color: theme.accent },
  pressed: { opacity: 0.6 },
}));
