/*
 * Shows a bottom sheet of actions for one conversation and closes itself once an action is picked.
 * The caller holds the state: a thread opens the sheet, null removes it. Archived and muted status
 * are read from the chat by the thread's id rather than from the thread passed in, and they decide
 * both the wording of an entry and the call behind it. Deletion is not done here; the thread is
 * handed back to the caller.
 */
import type { ComponentType } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { typography } from '#/ui/theme';
import { useChat } from '../chat/useChat';
import { Avatar } from '../ui/Avatar';
import { BottomSheet } from '../ui/BottomSheet';
import { ArchiveIcon, BellIcon, BellOffIcon, ReadIcon, TrashIcon } from '../ui/icons';
import { avatarColor, initialOf } from '../ui/people';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { type MessagesKey, useT } from '../ui/text';
import { radius } from '../ui/tokens';
import type { ActionSheetThread } from './stubs';

interface Props {
  /**
   * Null means no sheet at all. The inner component is then not mounted, so its hooks can count on
   * a thread with an id.
   */
  thread: ActionSheetThread | null;
  onClose: () => void;
  /**
   * Receives the whole thread, not just its id, after onClose has already been called.
   */
  onDelete: (thread: ActionSheetThread) => void;
  bottomInset?: number;
}

/** What can be done with a conversation without opening it. */
export const ChatActionSheet = ({ thread, ...rest }: Props) => thread && <Actions thread={thread} {...rest} />;

/**
 * A fixed colour outside the theme, so the delete entry looks the same whichever theme is active.
 */
const DESTRUCTIVE = '#f0707e';

function Actions({ thread, onClose, onDelete, bottomInset }: Props & { thread: ActionSheetThread }) {
  const styles = useStyles();
  const t = useT();
  // A thread without colorIndex falls back to 0, so avatarColor is given a number either way.
  const { id, name, sub, isGroup, colorIndex = 0, photo } = thread;
  const chat = useChat();
  const isArchived = useChat((reads) => reads.isArchived(id));
  const isMuted = useChat((reads) => reads.isThreadMuted(id));
  // Wraps an action into a press handler that runs it first and closes the sheet second. The
  // action's result is not awaited, and if it throws synchronously the sheet stays open.
  const then = (act: () => void) => () => {
    act();
    onClose();
  };
  return (
    <BottomSheet title={name} onClose={onClose} bottomInset={bottomInset}>
      <View style={styles.head}>
        <Avatar label={initialOf(name)} color={avatarColor(colorIndex)} photo={photo} size={40} />
        <View style={styles.words}>
          <Text numberOfLines={1} style={styles.name}>
            {name}
          </Text>
          {!!sub && (
            <Text numberOfLines={1} style={styles.sub}>
              {sub}
            </Text>
          )}
        </View>
      </View>
      <Entry
        icon={ArchiveIcon}
        text={isArchived ? 'messages.archive.unarchive' : 'messages.archive.archive'}
        onPress={then(() => (isArchived ? chat.unarchiveThread(id) : chat.archiveThread(id)))}
      />
      <Entry
        icon={isMuted ? BellIcon : BellOffIcon}
        text={isMuted ? 'messages.archive.unmute' : 'messages.archive.mute'}
        onPress={then(() => (isMuted ? chat.unmuteThread(id) : chat.muteThread(id)))}
      />
      <Entry
        icon={ReadIcon}
        text="messages.archive.mark_read"
        onPress={then(() => (isGroup ? chat.markGroupRead(id) : chat.markRead(id)))}
      />
      <Entry
        icon={TrashIcon}
        text="messages.archive.delete"
        color={DESTRUCTIVE}
        onPress={() => {
          // The reverse of the order in `then`: the sheet closes first, so any state the caller
          // sets in onDelete is not undone by its own onClose. The thread comes from this render's
          // closure and is still at hand after the caller has cleared it.
          onClose();
          onDelete(thread);
        }}
      />
      <Pressable role="button" onPress={onClose} style={({ pressed }) => [styles.cancel, pressed && styles.pressed]}>
        <Text style={styles.cancelLabel}>{t('messages.archive.cancel')}</Text>
      </Pressable>
    </BottomSheet>
  );
}

interface EntryProps {
  icon: ComponentType<{ color: string; size?: number; strokeWidth?: number }>;
  /**
   * A message key, not finished text; Entry translates it itself.
   */
  text: MessagesKey;
  color?: string;
  onPress: () => void;
}

function Entry({ icon: Icon, text, color, onPress }: EntryProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  // Icon and label share one ink, so an override such as the delete colour tints both, and entries
  // without one follow the theme.
  const ink = color ?? theme.text;
  return (
    <Pressable role="button" onPress={onPress} style={({ pressed }) => [styles.entry, pressed && styles.pressed]}>
      <Icon color={ink} size={20} strokeWidth={1.8} />
      <Text style={[styles.entryText, { color: ink }]}>{t(text)}</Text>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  head: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingBottom: 8 },
  words: { flex: 1 },
  name: { ...typography.button, lineHeight: 22, color: theme.text },
  sub: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  entry: { minHeight: 50, flexDirection: 'row', alignItems: 'center', gap: 14 },
  entryText: { flex: 1, ...typography.body, lineHeight: 22 },
  pressed: { opacity: 0.6 },
  cancel: {
    minHeight: 50,
    alignItems: 'center',
    justifyContent: 'center',
    marginTop: 8,
    borderRadius: radius.card,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: theme.border,
    backgroundColor: theme.surface,
  },
  cancelLabel: { ...typography.bodyBold, lineHeight: 22, color: theme.text },
}));
