import { type ComponentType, useContext, useEffect, useRef, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { inBackground } from '#/base/inBackground';
import type { InboundThread } from '#/navigation';
import { typography } from '#/ui/theme';
import { useChat } from '../chat/useChat';
import { records } from '../core/recordStore';
import { useMessengerStack } from '../navigation/routes';
import { useMessengerBack } from '../navigation/useMessengerBack';
import { TileContext } from '../seams/tileSeams';
import { BottomSheet } from '../ui/BottomSheet';
import { PlusIcon, QrIcon, ScanIcon, SearchIcon } from '../ui/icons';
import { BarGround } from '../ui/kit';
import { SheetText, SheetTitle } from '../ui/sheetParts';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { useT } from '../ui/text';
import type { InboxFilter } from './inboxLists';
import { MessagesTab } from './MessagesTab';
import { useScanCode } from './scanCode';
import { stubFor, stubOf } from './stubs';

const SHARE_CODE_ONCE = 'openShareCodeOnce';
/** How long the message behind a notification is waited for. */
const LATE_MESSAGE_MS = 10_000;

/** The messenger's first page. It also opens what the app around the messenger asks for. */
export function Home() {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const stack = useMessengerStack();
  const { bottomBarInset = 0, onClose } = useContext(TileContext);
  const [filter, setFilter] = useState<InboxFilter>('all');
  const [isAdding, setAdding] = useState(false);
  const [hasActions, setActions] = useState(false);
  const isContacts = filter === 'saved';

  useRequests(() => {
    setFilter('all');
    setAdding(false);
  });
  useMessengerBack(() => {
    if (!onClose) return false;
    onClose();
    return true;
  });

  return (
    <View style={styles.page}>
      <MessagesTab filter={filter} onFilter={setFilter} onSheetOpen={setActions} />
      <BarGround />
      {!hasActions && !isAdding && (
        <Pressable
          role="button"
          aria-label={t(isContacts ? 'messages.home.add' : 'messages.home.new')}
          onPress={() => (isContacts ? stack.navigate('Discovery') : setAdding(true))}
          style={({ pressed }) => [styles.add, { bottom: bottomBarInset + 16 }, pressed && styles.pressed]}
        >
          <PlusIcon color={theme.accentInk} size={24} />
        </Pressable>
      )}
      {isAdding && <NewConversation onClose={() => setAdding(false)} />}
    </View>
  );
}

/**
 * Opens what the app hands over, once each. The order of the effects matters: an opening first leads back to `Home`, and
 * what came with it then opens on top.
 */
function useRequests(reset: () => void) {
  const stack = useMessengerStack();
  const seams = useContext(TileContext);
  const { openNonce = 0, inboundThread, openConversationPeerId, inboundShareCode } = seams;
  const { acceptShoutThread } = useChat();
  const asked = useChat((chat) =>
    [...chat.conversations(), ...chat.requests()].find(({ userId }) => userId === openConversationPeerId),
  );
  const group = useChat((chat) => chat.groupFor(openConversationPeerId ?? '')?.id);
  const handled = useRef<{ thread?: InboundThread; conversation?: string; code?: string }>({});

  useEffect(() => {
    // A report that she is still writing stays, and what is opened next comes on top of it.
    if (stack.getState().routes.some(({ name }) => name === 'Report')) return;
    if (stack.canGoBack()) stack.popToTop();
    reset();
  }, [openNonce]);

  useEffect(() => {
    if (!inboundThread || handled.current.thread === inboundThread) return;
    handled.current.thread = inboundThread;
    const { peerId } = inboundThread;
    // The board gives the bare name.
    const peerHandle = inboundThread.peerHandle.replace(/^@?/, '@');
    acceptShoutThread({ ...inboundThread, peerHandle });
    stack.navigate('Conversation', { origin: 'shout', conversation: stubFor(peerId, peerHandle, { time: 'now' }) });
    seams.onInboundConsumed?.();
  }, [inboundThread]);

  // The message behind a notification may still be on its way.
  useEffect(() => {
    const key = openConversationPeerId && `${openNonce}:${openConversationPeerId}`;
    if (!key || handled.current.conversation === key) return;
    const finish = () => {
      handled.current.conversation = key;
      seams.onConversationOpened?.();
    };
    if (!group && !asked) {
      const timer = setTimeout(finish, LATE_MESSAGE_MS);
      return () => clearTimeout(timer);
    }
    reset();
    if (group) stack.navigate('GroupThread', { groupId: group });
    else if (asked) stack.navigate('Conversation', { origin: 'list', conversation: stubOf(asked) });
    finish();
  }, [openConversationPeerId, openNonce, group, asked?.userId]);

  useEffect(() => {
    const key = inboundShareCode && `${openNonce}:${inboundShareCode}`;
    if (!key || handled.current.code === key) return;
    handled.current.code = key;
    reset();
    stack.navigate('Discovery', { shareCode: inboundShareCode });
    seams.onShareCodeConsumed?.();
  }, [inboundShareCode, openNonce]);

  // "Show me my share code", chosen together with the handle.
  useEffect(() => {
    const open = async () => {
      if (!(await records.loadPlain(SHARE_CODE_ONCE))) return;
      await records.savePlain(SHARE_CODE_ONCE, false);
      stack.navigate('ShareCode');
    };
    inBackground(open());
  }, []);
}

function NewConversation({ onClose }: { onClose: () => void }) {
  const t = useT();
  const stack = useMessengerStack();
  const { bottomBarInset } = useContext(TileContext);
  const hasGroups = useChat((chat) => chat.groupsEnabled);
  const scan = useScanCode('messages.home.scan_a_code', 'messages.home.scanning_a_code_uses_the');
  const then = (open: () => void) => () => {
    onClose();
    open();
  };
  const scanCode = async () => {
    const shareCode = await scan();
    if (shareCode) stack.navigate('Discovery', { shareCode });
  };
  return (
    <BottomSheet title={t('messages.home.start_a_conversation')} onClose={onClose} bottomInset={bottomBarInset}>
      <SheetTitle>{t('messages.home.start_a_conversation')}</SheetTitle>
      <SheetText>{t('messages.home.you_need_their_exact_handle')}</SheetText>
      <Way
        icon={SearchIcon}
        label={t('messages.home.enter_a_handle')}
        onPress={then(() => stack.navigate('Discovery'))}
      />
      {hasGroups && <Way icon={PlusIcon} label="New group" onPress={then(() => stack.navigate('CreateGroup'))} />}
      <Way icon={ScanIcon} label={t('messages.home.scan_a_code_2')} onPress={then(() => inBackground(scanCode()))} />
      <Way icon={QrIcon} label={t('messages.home.show_my_code')} onPress={then(() => stack.navigate('ShareCode'))} />
    </BottomSheet>
  );
}

interface WayProps {
  icon: ComponentType<{ color: string; size?: number; strokeWidth?: number }>;
  label: string;
  onPress: () => void;
}

function Way({ icon: Icon, label, onPress }: WayProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <Pressable role="button" onPress={onPress} style={({ pressed }) => [styles.way, pressed && styles.pressed]}>
      <Icon color={theme.accent} size={20} strokeWidth={1.8} />
      <Text style={styles.wayLabel}>{label}</Text>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  page: { flex: 1, backgroundColor: theme.bg },
  pressed: { opacity: 0.7 },
  add: {
    position: 'absolute',
    right: 18,
    width: 56,
    height: 56,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.accent,
    boxShadow: '0 6px 18px rgba(0,0,0,0.45)',
  },
  way: {
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: theme.border,
  },
  wayLabel: { flex: 1, ...typography.body, lineHeight: 22, color: theme.text },
}));
