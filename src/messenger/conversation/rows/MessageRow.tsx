import { Pressable, Text, View } from 'react-native';
import { typography } from '#/ui/theme';
import { callLabel, isMissed } from '../../calls/callLog';
import { isTooLarge, shownTime } from '../../chat/conversations';
import type { ChatMessage, KeptMedia } from '../../chat/records';
import { useChat } from '../../chat/useChat';
import { useMessengerStack } from '../../navigation/routes';
import { DeliveryState } from '../../ui/DeliveryState';
import { ClockIcon, EyeOffIcon, OneTimeIcon, PhoneIcon, ShieldIcon, WarnCircleIcon } from '../../ui/icons';
import { themedStyles, useTheme } from '../../ui/ThemeProvider';
import { useT } from '../../ui/text';
import { radius } from '../../ui/tokens';
import { layoutOf, type RowLayout, type ThreadRow } from '../threadRows';
import { PhoneVerdict } from '../verdicts/PhoneVerdict';
import { DayLabel } from './DayLabel';
import { sealedText } from './oneTime';
import { Bubble, LinkWords, MessageContent, SealedCard, SystemLine } from './pieces';
import { spokenMessage } from './spoken';

interface RowActions {
  onPhoto: (media: KeptMedia) => void;
  onOpenOnce: (message: ChatMessage) => void;
  onForward: (message: ChatMessage) => void;
}

interface Props extends RowActions {
  row: ThreadRow;
  peer: string;
  handle: string;
  /** The peer as the user knows them. */
  name: string;
}

/** One message of a one-to-one thread, or a line about it. */
export function MessageRow({ row, peer, handle, name, ...actions }: Props) {
  const { message } = row;
  const layout = layoutOf(row);
  return (
    <View style={{ marginTop: layout.gapAbove }}>
      {layout.beginsDay && <DayLabel ts={shownTime(message)} />}
      {message.system ? (
        <SystemRow message={message} peer={peer} handle={handle} name={name} />
      ) : message.call ? (
        <CallRow call={message.call} time={layout.time} />
      ) : (
        <BubbleRow message={message} layout={layout} peer={peer} name={name} {...actions} />
      )}
    </View>
  );
}

function SystemRow({
  message,
  peer,
  handle,
  name,
}: Pick<Props, 'peer' | 'handle' | 'name'> & { message: ChatMessage }) {
  const t = useT();
  const { navigate } = useMessengerStack();
  const { system, count = 1 } = message;
  if (system === 'phoneChanged') {
    return (
      <SystemLine icon={ShieldIcon} onPress={() => navigate('VerifySafetyNumber', { handle, peerId: peer })}>
        {name}'s phone has changed · <LinkWords>Check it's them</LinkWords>
      </SystemLine>
    );
  }
  if (system === 'prePhone') {
    return <SystemLine icon={ClockIcon}>{t('messages.conversation.messages_from_before_this_phone')}</SystemLine>;
  }
  return (
    <SystemLine icon={WarnCircleIcon}>
      {count > 1
        ? t('messages.conversation.count_messages_couldnt_be_opened', { count })
        : t('messages.conversation.a_message_couldnt_be_opened')}
    </SystemLine>
  );
}

function CallRow({ call, time }: { call: NonNullable<ChatMessage['call']>; time: string }) {
  const { theme } = useTheme();
  const { direction, outcome, durationMs } = call;
  return (
    <SystemLine icon={PhoneIcon} color={isMissed(direction, outcome) ? theme.danger : theme.muted}>
      {callLabel(direction, outcome, durationMs)} · {time}
    </SystemLine>
  );
}

interface MessageProps extends RowActions {
  message: ChatMessage;
  layout: RowLayout;
  peer: string;
  name: string;
}

function BubbleRow({ message, layout, peer, name, onPhoto, onOpenOnce, onForward }: MessageProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { retry } = useChat();
  const { place, showsMeta, time } = layout;
  const { id, text, out, status, media, oneTime, spent, forwarded } = message;
  const side = [styles.row, out && styles.ownRow];
  const hasFailed = out && status === 'failed';
  const sendAgain = hasFailed && !isTooLarge(message) ? () => retry(peer, id) : undefined;
  const says = spokenMessage(t, message, { author: name, status });

  if (spent) {
    return (
      <View style={side}>
        <View accessible role="article" aria-label={says} style={styles.spent}>
          <EyeOffIcon color={theme.faint} size={14} />
          <Text style={styles.spentText}>{t('messages.conversation.opened_no_longer_available')}</Text>
        </View>
      </View>
    );
  }
  if (oneTime && !out) {
    return (
      <View style={side}>
        <SealedCard
          text={sealedText(message)}
          says={says}
          hint={t('messages.conversation.tap_to_view')}
          onPress={() => onOpenOnce(message)}
        />
      </View>
    );
  }
  return (
    <>
      <View style={side}>
        {oneTime && media ? (
          <SealedCard text={sealedText(message)} says={says} onPress={sendAgain} />
        ) : (
          <Bubble
            out={out}
            place={place}
            hasFailed={hasFailed}
            says={says}
            onPress={sendAgain}
            onLongPress={() => onForward(message)}
            action="Forward"
          >
            <MessageContent
              text={text}
              out={out}
              media={media}
              isForwarded={forwarded}
              hasFailed={hasFailed}
              onPhoto={onPhoto}
              onHold={() => onForward(message)}
            />
          </Bubble>
        )}
      </View>
      {text !== '' && <PhoneVerdict text={text} out={out} />}
      {showsMeta && (
        // The message itself says this, and can be sent again.
        <Pressable
          aria-hidden
          tabIndex={-1}
          disabled={!sendAgain}
          onPress={sendAgain}
          style={[styles.meta, out && styles.ownMeta]}
        >
          {out ? (
            <>
              {oneTime && <OneTimeIcon color={theme.faint} size={12} />}
              <DeliveryState status={status} time={time} isTooLarge={isTooLarge(message)} />
            </>
          ) : (
            <Text style={styles.time}>{time}</Text>
          )}
        </Pressable>
      )}
    </>
  );
}

const useStyles = themedStyles((theme) => ({
  row: { alignSelf: 'flex-start', alignItems: 'flex-start', maxWidth: '78%' },
  ownRow: { alignSelf: 'flex-end', alignItems: 'flex-end' },
  spent: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 7,
    paddingHorizontal: 13,
    paddingVertical: 9,
    borderRadius: radius.bubble,
    backgroundColor: theme.bubbleIn,
  },
  spentText: { flexShrink: 1, ...typography.small, lineHeight: 19, fontStyle: 'italic', color: theme.faint },
  meta: { alignSelf: 'flex-start', flexDirection: 'row', alignItems: 'center', gap: 4, paddingTop: 4 },
  ownMeta: { alignSelf: 'flex-end' },
  time: { ...typography.tiny, lineHeight: 15, fontVariant: ['tabular-nums'], color: theme.faint },
}));
