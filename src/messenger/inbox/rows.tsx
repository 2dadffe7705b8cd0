/*
 * Draws the inbox's rows for conversations and groups, both on the frame of `ListRow`. Each row
 * takes a summary from its parent and asks the chat just for what the summary lacks, such as the
 * Shout card, the subject or the last group message. A press opens the thread. A long press builds
 * the thread's actions and hands them up through `onActions`, so the parent decides how to show
 * them.
 */
import { View } from 'react-native';
import { previewOf } from '../chat/conversations';
import type { ConversationSummary, GroupSummary } from '../chat/records';
import { useChat } from '../chat/useChat';
import { useMessengerStack } from '../navigation/routes';
import { stateText } from '../ui/DeliveryState';
import { GroupAvatar } from '../ui/GroupAvatar';
import { CheckDouble, CheckSingle, ShoutIcon, SubjectIcon, WarnCircleIcon } from '../ui/icons';
import { previewText } from '../ui/previews';
import { useTheme } from '../ui/ThemeProvider';
import { useT } from '../ui/text';
import { ListRow, RowAbout, RowPreview, RowTitle } from './ListRow';
import { ListAvatar, TimeMark } from './parts';
import { type ActionSheetThread, groupActions, groupSize, personActions, stubOf } from './stubs';
import { useFace } from './useFace';

interface ConversationRowProps {
  conversation: ConversationSummary;
  hasLine: boolean;
  onActions: (thread: ActionSheetThread) => void;
}

export function ConversationRow({ conversation, hasLine, onActions }: ConversationRowProps) {
  const { theme } = useTheme();
  const t = useT();
  const { navigate } = useMessengerStack();
  const { userId, handle, colorIndex, preview, previewKind, shownAt, unread, lastOut, lastStatus } = conversation;
  // The same name and photo go to the row and to its action sheet, so the two agree.
  const { name, label, photo } = useFace(conversation);
  // The route gets a stub of the conversation, not the whole summary. The sent mark appears when
  // the last message went out; an inbound one has none.
  return (
    <ListRow
      avatar={<ListAvatar label={label} colorIndex={colorIndex} photo={photo} shield={theme.ok} />}
      hasLine={hasLine}
      onPress={() => navigate('Conversation', { conversation: stubOf(conversation) })}
      onLongPress={() => onActions(personActions(conversation, name, photo))}
    >
      <RowTitle name={name} handle={handle}>
        <TimeMark thread={userId} at={shownAt} />
      </RowTitle>
      <About peer={userId} />
      <RowPreview
        mark={lastOut && <SentMark status={lastStatus} />}
        unread={unread}
        text={previewText(t, preview, previewKind)}
      />
    </ListRow>
  );
}

/** What a conversation is about: the Shout post that it answers, else its subject. */
function About({ peer }: { peer: string }) {
  const { theme } = useTheme();
  const card = useChat((chat) => chat.shoutCardFor(peer));
  const subject = useChat((chat) => chat.subjectFor(peer)?.subject);
  // A removed card counts as no card: a peer with a removed post and the subject "Bike" shows
  // "Bike". An empty subject falls through too, to the fixed word.
  if (card && card.status !== 'removed') {
    return <RowAbout icon={ShoutIcon} color={theme.gold} text={card.headline} />;
  }
  if (subject) return <RowAbout icon={SubjectIcon} text={subject} />;
  return <RowAbout color={theme.ok} text="Verified" />;
}

function SentMark({ status }: { status: ConversationSummary['lastStatus'] }) {
  return (
    <View role="img" aria-label={status && stateText(status, true)}>
      <SentIcon status={status} />
    </View>
  );
}

/**
 * Read and delivered differ in colour alone, so the label in `SentMark` is what tells them apart
 * for a screen reader. Any other status, also a missing one, gets the single tick.
 */
function SentIcon({ status }: { status: ConversationSummary['lastStatus'] }) {
  const { theme } = useTheme();
  if (status === 'failed') return <WarnCircleIcon color={theme.failedBubble} />;
  if (status === 'read') return <CheckDouble color={theme.readTick} size={11} />;
  if (status === 'delivered') return <CheckDouble color={theme.faint} size={11} />;
  return <CheckSingle color={theme.faint} size={11} />;
}

/** The last message of a group; what holds no text is named. */
export function useGroupPreview({ id, preview }: GroupSummary): string {
  const t = useT();
  const last = useChat((chat) => chat.groupMessagesFor(id).at(-1));
  // A preview with text is used as it is. For an empty one, `previewOf` supplies the remaining
  // arguments of `previewText`; a group without messages keeps the empty string.
  return preview === '' && last ? previewText(t, ...previewOf(last)) : preview;
}

interface GroupRowProps {
  group: GroupSummary;
  hasLine: boolean;
  onActions: (thread: ActionSheetThread) => void;
}

export function GroupRow({ group, hasLine, onActions }: GroupRowProps) {
  const { navigate } = useMessengerStack();
  const { id, name, memberIds, time, shownAt, unread } = group;
  const preview = useGroupPreview(group);
  // Without a `time` the group passes no moment on, so `TimeMark` shows at most the bell.
  return (
    <ListRow
      avatar={<GroupAvatar members={memberIds} />}
      hasLine={hasLine}
      onPress={() => navigate('GroupThread', { groupId: id })}
      onLongPress={() => onActions(groupActions(group))}
    >
      <RowTitle name={name}>
        <TimeMark thread={id} at={time ? shownAt : undefined} />
      </RowTitle>
      <RowAbout text={groupSize(group)} />
      <RowPreview unread={unread} text={preview} />
    </ListRow>
  );
}
