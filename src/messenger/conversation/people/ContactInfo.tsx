import { type RouteProp, useRoute } from '@react-navigation/native';
import { type ComponentType, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { inBackground } from '#/base/inBackground';
import { showSecureAlert } from '#/ui/modal';
import { typography } from '#/ui/theme';
import { useChat } from '../../chat/useChat';
import { type MessengerRoutes, useMessengerStack } from '../../navigation/routes';
import { Avatar } from '../../ui/Avatar';
import { BottomSheet } from '../../ui/BottomSheet';
import { BellIcon, BellOffIcon, ChatIcon, PencilIcon, PhoneIcon } from '../../ui/icons';
import { AppHeader, Button, Screen, ScrollView, SectionLabel, TextField, useBottomRoom } from '../../ui/kit';
import { Card, ListItem, SwitchRow } from '../../ui/kit/rows';
import { avatarColor, initialOf } from '../../ui/people';
import { SheetTitle } from '../../ui/sheetParts';
import { themedStyles, useTheme } from '../../ui/ThemeProvider';
import { fmtDayMonth, useT } from '../../ui/text';
import { radius } from '../../ui/tokens';
import { useRemoval } from '../../ui/useRemoval';
import { timerName } from '../timers';
import { useHandle } from '../useHandle';

const MAX_NAME = 40;

/** Everything about one person, and about the chat with them. */
export function ContactInfo() {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const stack = useMessengerStack();
  const { conversation, fromConversation } = useRoute<RouteProp<MessengerRoutes, 'ContactInfo'>>().params;
  const { userId: peerId, colorIndex } = conversation;
  const handle = useHandle(conversation);
  const chat = useChat();
  const { blockPeer, deleteConversation } = useRemoval();
  const person = useChat((reads) => reads.personFor(peerId));
  const photo = useChat((reads) => reads.photoFor(peerId));
  const isMuted = useChat((reads) => reads.isThreadMuted(peerId));
  const timer = useChat((reads) => reads.timerFor(peerId));
  const safety = useChat((reads) => reads.safetyFor(peerId));
  const isBlocked = useChat((reads) => reads.blockedList().some((blocked) => blocked.peerId === peerId));
  const canCall = useChat((reads) => reads.callsAvailable) && !isBlocked;
  const [isNaming, setNaming] = useState(false);
  const name = person?.name;
  const shortName = name?.split(/[ ,]/)[0] || handle;
  const isChecked = safety.checkedAt !== undefined;

  const confirm = (title: string, message: string, button: string, act: () => void) =>
    showSecureAlert(title, message, [
      { text: t('messages.conversationDetail.cancel'), style: 'cancel' },
      {
        text: button,
        style: 'destructive',
        onPress() {
          if (peerId) act();
          stack.popToTop();
        },
      },
    ]);
  const confirmBlock = () =>
    confirm(
      t('messages.conversationDetail.block_name', { name: shortName }),
      t('messages.conversationDetail.blocking_is_silent'),
      t('messages.conversationDetail.block_cta'),
      () => blockPeer(peerId),
    );
  const confirmDelete = () =>
    confirm(
      t('messages.conversationDetail.delete_this_chat'),
      person?.saved
        ? t('messages.conversationDetail.deleting_clears_this_chat_from')
        : t('messages.conversationDetail.deleting_clears_this_chat_and'),
      t('messages.conversationDetail.delete_cta'),
      () => deleteConversation(peerId),
    );

  return (
    <Screen>
      <AppHeader title={t('messages.conversationDetail.contact')} onBack={stack.goBack} />
      <ScrollView contentContainerStyle={styles.column}>
        <View style={styles.identity}>
          <Avatar label={initialOf(name ?? handle)} color={avatarColor(colorIndex)} photo={photo} size={68} />
          <Pressable
            role="button"
            aria-label={`${name ?? handle}, ${t('messages.conversationDetail.your_name_for_them')}`}
            onPress={() => setNaming(true)}
            style={({ pressed }) => [styles.nameLine, pressed && styles.pressed]}
          >
            <Text numberOfLines={1} style={styles.name}>
              {name ?? handle}
            </Text>
            <PencilIcon color={theme.accent} size={16} />
          </Pressable>
          {name && <Text style={styles.handle}>{handle}</Text>}
          <Text style={styles.verified}>{t('messages.conversationDetail.verified_professional')}</Text>
        </View>
        <View style={styles.actions}>
          <Action
            icon={ChatIcon}
            label={t('messages.conversationDetail.message')}
            onPress={() => (fromConversation ? stack.goBack() : stack.navigate('Conversation', { conversation }))}
          />
          <Action
            icon={PhoneIcon}
            label={t('messages.conversationDetail.call')}
            disabled={!canCall}
            onPress={() => chat.placeCall(peerId)}
          />
          <Action
            icon={isMuted ? BellIcon : BellOffIcon}
            label={t(isMuted ? 'messages.conversationDetail.unmute' : 'messages.conversationDetail.mute')}
            onPress={() => (isMuted ? chat.unmuteThread(peerId) : chat.muteThread(peerId))}
          />
        </View>
        <SectionLabel>{t('messages.conversationDetail.this_chat')}</SectionLabel>
        <Card>
          <SwitchRow
            label={t('messages.conversationDetail.saved_in_contacts')}
            value={person?.saved ?? false}
            onChange={(isSaved) => (isSaved ? chat.savePerson(peerId, name) : chat.unsavePerson(peerId))}
          />
          <ListItem
            label={t('messages.conversationDetail.disappearing_messages')}
            value={timerName(timer, t)}
            onPress={() => stack.navigate('DisappearingMessages', { handle, peerId })}
          />
          <ListItem
            label={t('messages.conversationDetail.check_its_them')}
            value={isChecked ? `Checked ${fmtDayMonth(safety.checkedAt ?? 0, 'en')}` : 'Not checked'}
            isGood={isChecked}
            onPress={() => stack.navigate('VerifySafetyNumber', { handle, peerId })}
          />
        </Card>
        <Card>
          <ListItem
            danger={!isBlocked}
            isAct
            label={
              isBlocked
                ? t('messages.settingsDetail.unblock')
                : t('messages.conversationDetail.block_name', { name: shortName })
            }
            onPress={isBlocked ? () => inBackground(chat.unblock(peerId)) : confirmBlock}
          />
          <ListItem
            danger
            label={t('messages.conversationDetail.report_name', { name: shortName })}
            onPress={() => stack.navigate('Report', { handle, peerId })}
          />
          <ListItem danger isAct label={t('messages.conversationDetail.delete_this_chat')} onPress={confirmDelete} />
        </Card>
      </ScrollView>
      {isNaming && <NameSheet peer={peerId} handle={handle} name={name} onClose={() => setNaming(false)} />}
    </Screen>
  );
}

interface ActionProps {
  icon: ComponentType<{ color: string; size?: number }>;
  label: string;
  disabled?: boolean;
  onPress: () => void;
}

function Action({ icon: Icon, label, disabled = false, onPress }: ActionProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <Pressable
      role="button"
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [styles.action, disabled && styles.off, pressed && styles.pressed]}
    >
      <Icon color={theme.accent} size={20} />
      <Text style={styles.actionLabel}>{label}</Text>
    </Pressable>
  );
}

interface NameProps {
  peer: string;
  handle: string;
  name?: string;
  onClose: () => void;
}

/** A name that only the user sees. Giving one also saves the person. */
function NameSheet({ peer, handle, name = '', onClose }: NameProps) {
  const styles = useStyles();
  const t = useT();
  const { savePerson } = useChat();
  const bottom = useBottomRoom();
  const [text, setText] = useState(name);
  const save = () => {
    if (peer) savePerson(peer, text.trim() || undefined);
    onClose();
  };
  return (
    <BottomSheet title={t('messages.conversationDetail.your_name_for_them')} onClose={onClose} bottomInset={bottom}>
      <SheetTitle>{t('messages.conversationDetail.your_name_for_them')}</SheetTitle>
      <Text style={styles.handle}>{t('messages.conversationDetail.only_you_see_this')}</Text>
      <View style={styles.sheetBody}>
        <TextField
          aria-label={t('messages.conversationDetail.your_name_for_them')}
          placeholder={handle}
          autoFocus
          autoCorrect={false}
          spellCheck={false}
          maxLength={MAX_NAME}
          returnKeyType="done"
          value={text}
          onChangeText={setText}
          onSubmitEditing={save}
        />
        <Button label={t('messages.conversationDetail.save')} onPress={save} />
        <Button kind="ghost" label={t('messages.conversationDetail.cancel')} onPress={onClose} />
      </View>
    </BottomSheet>
  );
}

const useStyles = themedStyles((theme) => ({
  column: { flexGrow: 1, paddingBottom: 28 },
  identity: { alignItems: 'center', gap: 4, paddingTop: 16, paddingHorizontal: 24 },
  nameLine: { minHeight: 48, maxWidth: '100%', flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: { flexShrink: 1, ...typography.h2, lineHeight: 30, color: theme.text },
  handle: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  verified: {
    marginTop: 4,
    paddingHorizontal: 11,
    paddingVertical: 4,
    ...typography.caption,
    fontWeight: '600',
    lineHeight: 17,
    borderRadius: radius.card,
    color: theme.ok,
    backgroundColor: '#141d19',
    overflow: 'hidden',
  },
  pressed: { opacity: 0.6 },
  off: { opacity: 0.4 },
  actions: { flexDirection: 'row', gap: 8, marginHorizontal: 18, marginTop: 18 },
  action: {
    flex: 1,
    minHeight: 66,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    paddingHorizontal: 4,
    borderRadius: radius.card,
    backgroundColor: theme.surface,
  },
  actionLabel: { ...typography.small, lineHeight: 18, textAlign: 'center', color: theme.text },
  sheetBody: { marginHorizontal: -18, marginTop: 4 },
}));
