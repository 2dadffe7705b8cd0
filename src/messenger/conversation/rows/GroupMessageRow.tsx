import { Pressable, Text, View } from 'react-native';
import { typography } from '#/ui/theme';
import { clockTime, isTooLarge, isVoiceNote, shownTime } from '../../chat/conversations';
import type { ChatMessage, KeptMedia } from '../../chat/records';
import { useChat } from '../../chat/useChat';
import { DeliveryState } from '../../ui/DeliveryState';
import { WarnCircleIcon } from '../../ui/icons';
import { themedStyles, useTheme } from '../../ui/ThemeProvider';
import { useT } from '../../ui/text';
import { useMember } from '../../ui/useMember';
import { groupStatus } from '../groupRules';
import { sealedText } from './oneTime';
import { Bubble, MessageContent, SealedCard, SystemLine } from './pieces';
import { spokenMessage } from './spoken';

interface Props {
  message: ChatMessage;
  group: string;
  /** The members besides the user. */
  others: readonly string[];
  onPhoto: (media: KeptMedia) => void;
  onOpenOnce: (message: ChatMessage) => void;
  onDelivery: (message: ChatMessage) => void;
}

/** One message of a group, under its author's name. */
export function GroupMessageRow({ message, group, others, onPhoto, onOpenOnce, onDelivery }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { retryGroupMessage } = useChat();
  const { id, text, out, status, media, oneTime, spent, forwarded, system, sender = '' } = message;
  const { name } = useMember(sender);
  if (system) {
    return <SystemLine icon={WarnCircleIcon}>{t('messages.conversation.a_message_couldnt_be_opened')}</SystemLine>;
  }
  const hasFailed = out && status === 'failed';
  const author = !out && <Author user={sender} />;
  const sendAgain = hasFailed && !isTooLarge(message) ? () => retryGroupMessage(group, id) : undefined;
  const showDelivery = () => onDelivery(message);
  const says = spokenMessage(t, message, {
    author: name,
    status: out ? groupStatus(message, others) : undefined,
  });
  const isPhoto = media && !isVoiceNote(media);

  return (
    <View style={[styles.row, out && styles.ownRow]}>
      {spent ? (
        <Bubble out={out} place="first" says={says}>
          {author}
          <Text style={[styles.spent, out && { color: theme.bubbleOutText }]}>Opened · no longer available</Text>
        </Bubble>
      ) : oneTime && (!out || media) ? (
        <SealedCard
          text={sealedText(message)}
          says={says}
          hint={out ? undefined : t('messages.conversation.tap_to_view')}
          onPress={out ? undefined : () => onOpenOnce(message)}
        >
          {author}
        </SealedCard>
      ) : (
        <Bubble
          out={out}
          place="first"
          says={says}
          onPress={sendAgain}
          onLongPress={out && !hasFailed ? showDelivery : undefined}
          action="Delivery details"
        >
          {author}
          <MessageContent
            text={text}
            out={out}
            media={media}
            isForwarded={forwarded}
            onPhoto={isPhoto && !hasFailed ? onPhoto : undefined}
            onHold={out ? showDelivery : undefined}
          />
        </Bubble>
      )}
      {out && (
        <Pressable
          role="button"
          disabled={isTooLarge(message)}
          accessibilityHint={hasFailed ? sendAgain && 'Try again' : 'Delivery details'}
          hitSlop={{ top: 6, bottom: 12, left: 12, right: 12 }}
          onPress={hasFailed ? sendAgain : showDelivery}
          style={styles.status}
        >
          <DeliveryState
            status={groupStatus(message, others)}
            time={clockTime(shownTime(message))}
            isTooLarge={isTooLarge(message)}
          />
        </Pressable>
      )}
    </View>
  );
}

function Author({ user }: { user: string }) {
  const styles = useStyles();
  const { name, color } = useMember(user);
  return (
    <Text numberOfLines={1} style={[styles.author, { color }]}>
      {name}
    </Text>
  );
}

const useStyles = themedStyles((theme) => ({
  row: { alignSelf: 'flex-start', alignItems: 'flex-start', maxWidth: '80%', marginVertical: 5 },
  ownRow: { alignSelf: 'flex-end', alignItems: 'flex-end' },
  author: { ...typography.caption, fontWeight: '700', lineHeight: 17 },
  spent: { ...typography.body, lineHeight: 22, fontStyle: 'italic', color: theme.faint },
  status: { paddingTop: 4 },
}));
