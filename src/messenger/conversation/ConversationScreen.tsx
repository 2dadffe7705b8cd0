import { type RouteProp, useRoute } from '@react-navigation/native';
import { type Ref, useContext, useEffect, useEffectEvent, useState } from 'react';
import { Text, type TextInput, View } from 'react-native';
import { BalancedText } from '#/platform/balancedText';
import { useFocusOnChange } from '#/ui/reader';
import { typography } from '#/ui/theme';
import { shownTime } from '../chat/conversations';
import type { ChatMessage, KeptMedia } from '../chat/records';
import { useChat } from '../chat/useChat';
import { type MessengerRoutes, useMessengerStack } from '../navigation/routes';
import { TileContext } from '../seams/tileSeams';
import { ClockIcon, LockIcon, ShieldIcon } from '../ui/icons';
import { NoKeysBanner } from '../ui/NoKeysBanner';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { useLang, useT } from '../ui/text';
import { useRemoval } from '../ui/useRemoval';
import { AttachSheet } from './AttachSheet';
import { BlockedBar, RequestBar } from './ClosedBar';
import { Composer } from './Composer';
import { ForwardSheet } from './ForwardSheet';
import { PinCard } from './PinCard';
import { DayLabel } from './rows/DayLabel';
import { MessageRow } from './rows/MessageRow';
import { LinkWords, SystemLine } from './rows/pieces';
import { ThreadFrame } from './ThreadFrame';
import { rowsOf } from './threadRows';
import { timerLabel } from './timers';
import { type Attachments, useAttachments } from './useAttachments';
import { useHandle } from './useHandle';
import { useOneTimeView } from './useOneTimeView';
import { useSaidMessages } from './useSaidMessages';
import { useThread } from './useThread';
import { CaveoProvider } from './verdicts/PhoneVerdict';
import { OneTimeViewer } from './viewers/OneTimeViewer';
import { PhotoViewer } from './viewers/PhotoViewer';

/** The thread with one person. */
export function ConversationScreen() {
  const { params } = useRoute<RouteProp<MessengerRoutes, 'Conversation'>>();
  // An open page may be given another person: a recording or a one-time setting must not go over to them.
  return <Conversation key={params.conversation.userId} {...params} />;
}

function Conversation({ conversation, origin = 'list' }: MessengerRoutes['Conversation']) {
  const stack = useMessengerStack();
  const { userId: peer } = conversation;
  const handle = useHandle(conversation);
  const chat = useChat();
  const { blockPeer } = useRemoval();
  const name = useChat((reads) => reads.nameFor(peer)) ?? handle;
  const messages = useChat((reads) => reads.messagesFor(peer));
  const isAccepted = useChat((reads) => reads.isAccepted(peer));
  const blockedAt = useChat((reads) => reads.blockedList().find(({ peerId }) => peerId === peer)?.blockedAt);
  const [photo, setPhoto] = useState<KeptMedia | null>(null);
  const [forwarded, setForwarded] = useState<ChatMessage | null>(null);
  const [target, setTarget] = useState('');
  const attachments = useAttachments(peer, chat.sendMedia);
  const once = useOneTimeView((message) => chat.openOneTime(peer, message));
  const { bottomInset, spacer } = useThread(peer, messages.length, chat.markRead);
  const timer = useTimer(peer, handle);
  useSaidMessages(messages, peer);
  const isRequest = peer !== '' && !isAccepted && messages.some(({ out }) => !out);
  const field = useFocusOnChange(isRequest || blockedAt !== undefined);

  useEffect(() => {
    if (peer) chat.refreshShout(peer);
  }, [peer]);
  useWayToShout(origin === 'shout');

  return (
    <CaveoProvider>
      <ThreadFrame
        title={name}
        onTitlePress={() => stack.navigate('ContactInfo', { conversation, fromConversation: true })}
        pinned={
          <>
            {peer !== '' && <PinCard peer={peer} handle={handle} />}
            <NoKeysBanner />
          </>
        }
        rows={rowsOf(messages)}
        renderRow={(row) => (
          <MessageRow
            row={row}
            peer={peer}
            handle={handle}
            name={name}
            onPhoto={setPhoto}
            onOpenOnce={once.open}
            onForward={setForwarded}
          />
        )}
        lastOwn={messages.findLast(({ out }) => out)?.id}
        beginning={
          <Beginning
            peer={peer}
            handle={handle}
            name={name}
            since={messages[0] && shownTime(messages[0])}
            timer={timer.label}
          />
        }
        empty={<JustTwo />}
        footer={
          blockedAt !== undefined ? (
            <BlockedBar peer={peer} blockedAt={blockedAt} />
          ) : isRequest ? (
            <RequestBar
              handle={handle}
              onAccept={() => chat.acceptRequest(peer)}
              onBlock={() => {
                blockPeer(peer);
                stack.popToTop();
              }}
            />
          ) : (
            <ConversationComposer peer={peer} field={field} attachments={attachments} timer={timer} />
          )
        }
        spacer={spacer}
      >
        {photo && <PhotoViewer media={photo} onClose={() => setPhoto(null)} />}
        {once.view && <OneTimeViewer view={once.view} onClose={once.close} />}
        {forwarded && (
          <ForwardSheet message={forwarded} search={target} onSearch={setTarget} onClose={() => setForwarded(null)} />
        )}
        {attachments.isSheetOpen && (
          <AttachSheet
            bottomInset={bottomInset}
            attachments={attachments}
            oneTime="Opens once, then it’s gone"
            timer={timer}
          />
        )}
      </ThreadFrame>
    </CaveoProvider>
  );
}

/** How long messages to this person stay, and the page that changes it. */
function useTimer(peer: string, handle: string) {
  const t = useT();
  const lang = useLang();
  const { navigate } = useMessengerStack();
  const seconds = useChat((chat) => chat.timerFor(peer));
  return {
    label: seconds > 0 ? timerLabel(seconds, t, lang) : null,
    onPress: () => {
      if (peer) navigate('DisappearingMessages', { handle, peerId: peer });
    },
  };
}

/** Leaving a thread that began on the Shout board leads back there, unless the messenger was opened anew (`POP_TO`). */
function useWayToShout(isFromShout: boolean) {
  const stack = useMessengerStack();
  const { onExitToShout } = useContext(TileContext);
  const exit = useEffectEvent(() => {
    if (isFromShout) onExitToShout?.();
  });
  useEffect(
    () =>
      stack.addListener('beforeRemove', ({ data }) => {
        if (data.action.type !== 'POP_TO') exit();
      }),
    [stack],
  );
}

interface BeginningProps {
  peer: string;
  handle: string;
  name: string;
  /** The time of the first message; missing while there is none. */
  since?: number;
  timer: string | null;
}

function Beginning({ peer, handle, name, since, timer }: BeginningProps) {
  const t = useT();
  const { navigate } = useMessengerStack();
  const isUnchecked = useChat((chat) => chat.safetyFor(peer).state === 'unchecked');
  return (
    <View style={{ paddingBottom: 6 }}>
      {peer !== '' && isUnchecked && (
        <SystemLine icon={ShieldIcon} onPress={() => navigate('VerifySafetyNumber', { handle, peerId: peer })}>
          You have not matched safety words with {name} yet · <LinkWords>Do it now</LinkWords>
        </SystemLine>
      )}
      {since !== undefined && (
        <>
          <DayLabel ts={since} />
          <SystemLine icon={LockIcon}>{t('messages.conversation.only_your_two_devices_can')}</SystemLine>
          {timer && (
            <SystemLine icon={ClockIcon}>
              {t('messages.conversation.messages_disappear_after', { time: timer })}
            </SystemLine>
          )}
        </>
      )}
    </View>
  );
}

function JustTwo() {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  return (
    <>
      <View style={styles.mark}>
        <LockIcon color={theme.accent} size={24} />
      </View>
      <Text style={styles.title}>{t('messages.conversation.just_the_two_of_you')}</Text>
      <BalancedText style={styles.text}>{t('messages.conversation.nobody_else_can_read_this')}</BalancedText>
    </>
  );
}

interface ComposerProps {
  peer: string;
  field: Ref<TextInput>;
  attachments: Attachments;
  timer: { label: string | null; onPress: () => void };
}

function ConversationComposer({ peer, field, attachments, timer }: ComposerProps) {
  const styles = useStyles();
  const { isOneTime, setOneTime } = attachments;
  const t = useT();
  const { send, sendTyping, placeCall } = useChat();
  const canCall = useChat((chat) => chat.callsAvailable && chat.isAccepted(peer)) && peer !== '';
  const isTyping = useChat((chat) => chat.typingFor(peer));
  return (
    <Composer
      thread={peer}
      field={field}
      attachments={attachments}
      timer={timer}
      placeholder={isOneTime ? 'One-time message · opens once' : 'Message'}
      onSend={(text) => {
        if (peer) send(peer, text, isOneTime);
        setOneTime(false);
      }}
      onType={() => {
        if (peer) sendTyping(peer);
      }}
      call={canCall ? { label: 'Voice call', place: () => placeCall(peer) } : undefined}
      note={
        isTyping && (
          <Text numberOfLines={1} style={styles.typing}>
            {t('messages.conversation.typing')}
          </Text>
        )
      }
    />
  );
}

const useStyles = themedStyles((theme) => ({
  mark: {
    width: 56,
    height: 56,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.surface,
  },
  title: { ...typography.h3, lineHeight: 25, textAlign: 'center', color: theme.text },
  text: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  typing: {
    paddingHorizontal: 8,
    ...typography.small,
    lineHeight: 19,
    borderRadius: 9,
    color: theme.textSecondary,
    backgroundColor: theme.bg,
    overflow: 'hidden',
  },
}));
