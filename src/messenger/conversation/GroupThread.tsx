import { type RouteProp, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { Text } from 'react-native';
import { typography } from '#/ui/theme';
import { useAuth } from '../chat/AuthProvider';
import type { KeptMedia } from '../chat/records';
import { useChat } from '../chat/useChat';
import { type MessengerRoutes, useMessengerStack } from '../navigation/routes';
import { ShieldIcon } from '../ui/icons';
import { NoKeysBanner } from '../ui/NoKeysBanner';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { AttachSheet } from './AttachSheet';
import { Composer } from './Composer';
import { DeliverySheet } from './DeliverySheet';
import { safetyLine } from './groupRules';
import { GroupMessageRow } from './rows/GroupMessageRow';
import { SystemLine } from './rows/pieces';
import { ThreadFrame } from './ThreadFrame';
import { useAttachments } from './useAttachments';
import { useGroupTimer } from './useGroupTimer';
import { useOneTimeView } from './useOneTimeView';
import { useSaidMessages } from './useSaidMessages';
import { useThread } from './useThread';
import { OneTimeViewer } from './viewers/OneTimeViewer';
import { PhotoViewer } from './viewers/PhotoViewer';

/** The thread of a group. */
export function GroupThread() {
  const { groupId } = useRoute<RouteProp<MessengerRoutes, 'GroupThread'>>().params;
  return <Group key={groupId} group={groupId} />;
}

function Group({ group }: { group: string }) {
  const styles = useStyles();
  const { navigate } = useMessengerStack();
  const { session } = useAuth();
  const chat = useChat();
  const name = useChat((reads) => reads.groupName(group));
  const members = useChat((reads) => reads.groupFor(group)?.members);
  const messages = useChat((reads) => reads.groupMessagesFor(group));
  const canCall = useChat((reads) => reads.callsAvailable);
  const others = members?.filter((member) => member !== session?.userId) ?? [];
  const [photo, setPhoto] = useState<KeptMedia | null>(null);
  const [deliveryOf, setDeliveryOf] = useState<string | null>(null);
  const delivery = deliveryOf !== null && messages.find(({ id }) => id === deliveryOf);
  const attachments = useAttachments(group, chat.sendGroupMedia);
  const once = useOneTimeView((message) => chat.openGroupOneTime(group, message));
  const { bottomInset, spacer } = useThread(group, messages.length, chat.markGroupRead);
  const timer = useGroupTimer(group);
  useSaidMessages(messages);

  return (
    <ThreadFrame
      title={name}
      onTitlePress={() => navigate('GroupDetails', { groupId: group })}
      pinned={<NoKeysBanner />}
      rows={messages}
      renderRow={(message) => (
        <GroupMessageRow
          message={message}
          group={group}
          others={others}
          onPhoto={setPhoto}
          onOpenOnce={once.open}
          onDelivery={({ id }) => setDeliveryOf(id)}
        />
      )}
      lastOwn={messages.findLast(({ out }) => out)?.id}
      beginning={<SafetyLine group={group} others={others} />}
      empty={members && <Text style={styles.empty}>No messages yet. Say hello.</Text>}
      footer={
        members ? (
          <Composer
            thread={group}
            placeholder="Message the group"
            isGroup
            onSend={(text) => chat.sendGroup(group, text)}
            attachments={attachments}
            call={canCall ? { label: 'Group call', place: () => chat.placeGroupCall(group) } : undefined}
            timer={timer}
          />
        ) : (
          <Text style={styles.gone}>This group is no longer available.</Text>
        )
      }
      spacer={spacer}
    >
      {photo && <PhotoViewer media={photo} onClose={() => setPhoto(null)} />}
      {once.view && <OneTimeViewer view={once.view} onClose={once.close} />}
      {delivery && (
        <DeliverySheet
          message={delivery}
          others={others}
          bottomInset={bottomInset}
          onClose={() => setDeliveryOf(null)}
        />
      )}
      {attachments.isSheetOpen && (
        <AttachSheet
          bottomInset={bottomInset}
          attachments={attachments}
          oneTime="Photos and voice notes open once, then they’re gone"
          timer={timer}
        />
      )}
    </ThreadFrame>
  );
}

function SafetyLine({ group, others }: { group: string; others: readonly string[] }) {
  const { theme } = useTheme();
  const { navigate } = useMessengerStack();
  const line = useChat((chat) =>
    safetyLine(
      others.map((member) => ({
        name: chat.nameFor(member) ?? chat.handleFor(member),
        isChecked: chat.safetyFor(member).state === 'checked',
      })),
    ),
  );
  const isAllChecked = useChat((chat) => others.every((member) => chat.safetyFor(member).state === 'checked'));
  if (!line) return null;
  return (
    <SystemLine
      icon={ShieldIcon}
      color={isAllChecked ? theme.ok : theme.muted}
      onPress={() => navigate('GroupDetails', { groupId: group })}
    >
      {line}
    </SystemLine>
  );
}

const useStyles = themedStyles((theme) => ({
  empty: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  gone: {
    padding: 18,
    ...typography.body,
    lineHeight: 22,
    textAlign: 'center',
    borderTopWidth: 1,
    borderTopColor: theme.hairline,
    color: theme.textSecondary,
    backgroundColor: theme.bar,
  },
}));
