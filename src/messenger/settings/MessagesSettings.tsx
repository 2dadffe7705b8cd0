/*
 * Builds the messenger's main settings page from values held by the chat, the backup, the session
 * and the switch hooks. Changes go straight back to the hook or chat setter that owns the value;
 * the page's own state covers just the two sheets that can lie over it, the explanation and the
 * wipe. The device, call and backup sections appear on condition, and other rows lead on to pages
 * of their own. The identity card and the devices row are separate components that fetch what they
 * show.
 */
import { useContext, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { typography } from '#/ui/theme';
import { useClock } from '#/ui/useClock';
import { useBackup } from '../backup/BackupProvider';
import { timeSince } from '../backup/since';
import { useAuth } from '../chat/AuthProvider';
import { useChat } from '../chat/useChat';
import { useMessengerStack } from '../navigation/routes';
import { TileContext } from '../seams/tileSeams';
import { Avatar } from '../ui/Avatar';
import { BottomSheet } from '../ui/BottomSheet';
import { BlockIcon, PadlockIcon, ShieldIcon, WarnTriangleIcon } from '../ui/icons';
import { AppHeader, Button, Screen, ScrollView, SectionLabel, useBottomRoom } from '../ui/kit';
import { Card, ListItem, SwitchRow } from '../ui/kit/rows';
import { avatarColor, colorFor, initialOf } from '../ui/people';
import { SheetActions, SheetText, SheetTitle } from '../ui/sheetParts';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { type MessagesKey, useT } from '../ui/text';
import { radius } from '../ui/tokens';
import { useLinkedDevices } from './useLinkedDevices';
import { useFindable, usePhotoShown, useStoredSwitch } from './useSwitches';
import { WipeSheet } from './WipeSheet';

/**
 * Holds finished, translated text and not translation keys, so the sheet can draw it as it is.
 */
interface Explanation {
  title: string;
  text: string;
}

/** The messenger's settings. */
export function MessagesSettings() {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { goBack, navigate } = useMessengerStack();
  // Called without a selector to reach the setters passed to the switches. The values on show are
  // each picked by a selector below.
  const chat = useChat();
  const groupsEnabled = useChat((reads) => reads.groupsEnabled);
  const callsAvailable = useChat((reads) => reads.callsAvailable);
  const callForceRelay = useChat((reads) => reads.callForceRelay);
  // `DevicesRow` is mounted only when this is true, so on other devices this page doesn't call
  // `useLinkedDevices` at all.
  const isAnchorDevice = useChat((reads) => reads.isAnchorDevice);
  // Selects the number and not the list, since the row shows just a count.
  const blocked = useChat((reads) => reads.blockedList().length);
  const backup = useBackup();
  // The clock is given the time of the last backup, and its result is the "now" that `timeSince`
  // measures that backup against.
  const now = useClock(backup.lastBackedUpAt);
  const findable = useFindable();
  const [isPhotoShown, showPhoto] = usePhotoShown();
  // The key, not the label, ties a switch to its setting. `PrivacySettings` uses the same
  // 'readReceipts' key, so renaming it in one place would separate the two switches.
  const [readReceipts, setReadReceipts] = useStoredSwitch('readReceipts');
  const [typing, setTyping] = useStoredSwitch('typingIndicator');
  // Doubles as the open flag: a value opens the sheet, and undefined removes it.
  const [explanation, setExplanation] = useState<Explanation>();
  // Says only that the wipe sheet is open. Nothing is erased until the button in that sheet has
  // been held.
  const [isWiping, setWiping] = useState(false);

  /** The label of a switch, and the explanation that a long press on its row opens. */
  const words = (label: MessagesKey, text: MessagesKey) => ({
    label: t(label),
    // Translation happens at the long press, so the sheet keeps the wording of that moment while
    // it is open.
    onExplain: () => setExplanation({ title: t(label), text: t(text) }),
  });

  // Both sheets sit beside the scroll view and not inside it, so they don't move with the list. In
  // the backup section, `capable` decides whether it exists and `enabled` whether the "Last backed
  // up" row joins it; an enabled backup without a time reads "Not backed up yet".
  return (
    <Screen>
      <AppHeader title={t('messages.accountTab.messages_settings')} onBack={goBack} />
      <ScrollView contentContainerStyle={styles.column}>
        <IdentityCard />
        {isAnchorDevice && (
          <>
            <SectionLabel>{t('messages.settingsDetail.devices')}</SectionLabel>
            <Card>
              <DevicesRow />
            </Card>
          </>
        )}
        <SectionLabel>{t('messages.accountTab.privacy')}</SectionLabel>
        <Card>
          <SwitchRow
            {...words('messages.accountTab.findable_by_username', 'messages.accountTab.explain_findable')}
            value={findable.isFindable}
            onChange={findable.change}
          />
          <SwitchRow
            {...words('messages.accountTab.read_receipts', 'messages.accountTab.explain_receipts')}
            value={readReceipts}
            onChange={setReadReceipts}
          />
          <SwitchRow
            {...words('messages.accountTab.show_when_im_typing', 'messages.accountTab.explain_typing')}
            value={typing}
            onChange={setTyping}
          />
          <SwitchRow
            {...words('messages.accountTab.show_my_photo', 'messages.accountTab.explain_photo')}
            value={isPhotoShown}
            onChange={showPhoto}
          />
          <ListItem
            label={t('messages.settingsDetail.notifications')}
            onPress={() => navigate('NotificationsSettings')}
          />
          <ListItem
            icon={<PadlockIcon color={theme.muted} size={17} />}
            label={t('messages.accountTab.new_people_go_to_requests')}
            value={t('messages.accountTab.always')}
          />
        </Card>
        <SectionLabel>{t('messages.accountTab.groups')}</SectionLabel>
        <Card>
          <SwitchRow
            {...words('messages.accountTab.allow_group_invites', 'messages.accountTab.explain_groups')}
            value={groupsEnabled}
            onChange={chat.setGroupsEnabled}
          />
        </Card>
        {callsAvailable && (
          <>
            <SectionLabel>{t('messages.accountTab.calls')}</SectionLabel>
            <Card>
              <SwitchRow
                {...words('messages.accountTab.always_relay_calls', 'messages.accountTab.explain_calls')}
                value={callForceRelay}
                onChange={chat.setCallForceRelay}
              />
            </Card>
          </>
        )}
        {backup.capable && (
          <>
            <SectionLabel>{t('messages.accountTab.your_people')}</SectionLabel>
            <Card>
              <ListItem
                icon={<ShieldIcon color={backup.enabled ? theme.ok : theme.muted} size={17} />}
                label="Backup"
                value={backup.enabled ? 'On' : 'Off'}
                onPress={() => navigate('BackupDetail')}
              />
              {backup.enabled && (
                <ListItem
                  label="Last backed up"
                  value={
                    backup.lastBackedUpAt === undefined
                      ? 'Not backed up yet'
                      : timeSince(backup.lastBackedUpAt, now, 'Just now')
                  }
                  onPress={() => navigate('BackupDetail')}
                />
              )}
            </Card>
          </>
        )}
        <SectionLabel>{t('messages.accountTab.blocked')}</SectionLabel>
        <Card>
          <ListItem
            icon={<BlockIcon color={theme.muted} size={17} />}
            label={t('messages.accountTab.blocked_people')}
            value={String(blocked)}
            onPress={() => navigate('BlockedUsers')}
          />
        </Card>
        <View style={styles.protection}>
          <ShieldIcon color={theme.ok} size={17} />
          <Text style={styles.protectionText}>{t('messages.accountTab.protection_line')}</Text>
        </View>
        <SectionLabel danger>If you need to disappear</SectionLabel>
        <Card>
          <ListItem
            icon={<WarnTriangleIcon color={theme.danger} size={18} />}
            label="Wipe everything now"
            sub="Every message and this phone's keys. Permanent. Your handle stays yours."
            danger
            isAct
            onPress={() => setWiping(true)}
          />
        </Card>
      </ScrollView>
      {explanation && <ExplanationSheet {...explanation} onClose={() => setExplanation(undefined)} />}
      {isWiping && <WipeSheet onClose={() => setWiping(false)} />}
    </Screen>
  );
}

/** Says how many other devices the account has, where that is known. */
function DevicesRow() {
  const t = useT();
  const { navigate } = useMessengerStack();
  // Kept in this component and not in the page, so the list is requested only where the row is
  // actually drawn.
  const { value: devices, hasFailed } = useLinkedDevices();
  // Leaves out this device: a list of this one and two others gives 2, and this one alone gives 0.
  // A failure or a list that hasn't arrived gives undefined, which must stay distinct from 0, or
  // the row would claim that nothing is linked when that isn't known.
  const count = hasFailed ? undefined : devices?.filter(({ isThisDevice }) => !isThisDevice).length;
  // Zero has its own wording. The other text is also built for an undefined count, but the row
  // below then drops it.
  const value =
    count === 0 ? t('messages.accountTab.linked_none') : t('messages.accountTab.linked_computers', { count });
  // The row can be pressed even without a count, because the devices page has its own retry.
  return (
    <ListItem
      label={t('messages.link.devices_row')}
      value={count === undefined ? undefined : value}
      onPress={() => navigate('LinkedDevices')}
    />
  );
}

function IdentityCard() {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { navigate } = useMessengerStack();
  const { session } = useAuth();
  // Trimming turns a name made of spaces into an empty string, which then counts as no name.
  const workingName = useContext(TileContext).displayName?.trim();
  const handle = session?.username ? `@${session.username.replace(/^@/, '')}` : 'you';
  // Needs `||` and not `??`: an empty trimmed name must fall through to the handle as well.
  const name = workingName || handle;
  // The handle gets a line of its own only when a working name takes the first line; otherwise it
  // would appear twice. The avatar's colour is derived from the user id where there is one, so a
  // new working name changes the initial but not the colour. Profile and code are two separate
  // pressables side by side, each with its own target.
  return (
    <View style={styles.identity}>
      <Pressable
        role="button"
        onPress={() => navigate('Profile')}
        style={({ pressed }) => [styles.person, pressed && styles.pressed]}
      >
        <Avatar
          label={initialOf(name)}
          color={avatarColor(colorFor(session?.userId ?? handle))}
          photo={session?.photo}
          size={46}
        />
        <View style={styles.names}>
          <Text numberOfLines={1} style={styles.name}>
            {name}
          </Text>
          {!!workingName && (
            <Text numberOfLines={1} style={styles.handle}>
              {handle}
            </Text>
          )}
          <View style={styles.verified}>
            <ShieldIcon color={theme.ok} size={13} />
            <Text style={styles.verifiedText}>{t('messages.accountTab.verified')}</Text>
          </View>
        </View>
      </Pressable>
      <Pressable
        role="button"
        onPress={() => navigate('ShareCode')}
        style={({ pressed }) => [styles.code, pressed && styles.pressed]}
      >
        <Text style={styles.codeLabel}>{t('messages.accountTab.my_code')}</Text>
      </Pressable>
    </View>
  );
}

/**
 * Has no open state of its own: the page mounts it with an explanation, and `onClose` clears that
 * value, which unmounts it. The sheet itself and the button share the same callback.
 */
function ExplanationSheet({ title, text, onClose }: Explanation & { onClose: () => void }) {
  const t = useT();
  const bottom = useBottomRoom();
  return (
    <BottomSheet title={title} onClose={onClose} bottomInset={bottom}>
      <SheetTitle>{title}</SheetTitle>
      <SheetText>{text}</SheetText>
      <SheetActions>
        <Button kind="ghost" label={t('messages.accountTab.close')} onPress={onClose} />
      </SheetActions>
    </BottomSheet>
  );
}

/**
 * `person` and `names` take the free width with `flex: 1` while `code` keeps its natural size, so
 * a long name is cut to one line and doesn't push the code button off the card.
 */
const useStyles = themedStyles((theme) => ({
  column: { paddingBottom: 28 },
  pressed: { opacity: 0.7 },
  identity: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    marginHorizontal: 18,
    marginTop: 16,
    paddingRight: 12,
    borderRadius: radius.card,
    backgroundColor: theme.surface,
  },
  person: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12, padding: 14 },
  names: { flex: 1, gap: 2 },
  name: { ...typography.button, lineHeight: 24, color: theme.text },
  handle: { ...typography.small, lineHeight: 18, color: theme.textSecondary },
  verified: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  verifiedText: { ...typography.small, lineHeight: 19, color: theme.ok },
  code: {
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: 22,
    borderWidth: 1,
    borderColor: theme.border,
  },
  codeLabel: { ...typography.small, fontWeight: '600', lineHeight: 19, color: theme.accent },
  protection: {
    flexDirection: 'row',
    gap: 12,
    marginHorizontal: 18,
    marginTop: 20,
    padding: 15,
    borderRadius: radius.card,
    backgroundColor: theme.surface2,
  },
  protectionText: { flex: 1, ...typography.small, lineHeight: 20, color: theme.textSecondary },
}));
