/*
 * Puts the inbox on a page with a floating add button and the sheet for starting a conversation.
 * The page owns the selected filter and passes it down to MessagesTab, which reports filter
 * changes and whether its action sheet is open. The button steps aside while either sheet is
 * showing. In the contacts filter it leads straight to Discovery; elsewhere it opens the sheet,
 * whose entries close it before moving on.
 */
import { type ComponentType, useContext, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { inBackground } from '#/base/inBackground';
import { typography } from '#/ui/theme';
import { useChat } from '../chat/useChat';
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
import { useOpenings } from './useOpenings';

/** The messenger's first page. */
export function Home() {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const stack = useMessengerStack();
  // Both come from the surrounding tile and may be absent: without an inset the button sits 16
  // above the bottom, with an inset of 34 it sits at 50.
  const { bottomBarInset = 0, onClose } = useContext(TileContext);
  const [filter, setFilter] = useState<InboxFilter>('all');
  const [isAdding, setAdding] = useState(false);
  // Set by MessagesTab when its action sheet opens or closes; used here just to hide the add
  // button.
  const [hasActions, setActions] = useState(false);
  // The contacts tab goes by the key "saved". This flag changes both the button's spoken label and
  // what a press does.
  const isContacts = filter === 'saved';

  // Brings the page back to its starting state: all conversations, and no sheet left over from
  // before.
  useOpenings(() => {
    setFilter('all');
    setAdding(false);
  });
  // The returned boolean says whether the back action was dealt with. Without an onClose there is
  // nothing to close, so it answers false; otherwise it closes the tile and answers true.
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

function NewConversation({ onClose }: { onClose: () => void }) {
  const t = useT();
  const stack = useMessengerStack();
  // Has no default here, unlike in Home, so the sheet may be passed undefined.
  const { bottomBarInset } = useContext(TileContext);
  // Decides whether the entry for a new group is offered at all.
  const hasGroups = useChat((chat) => chat.groupsEnabled);
  const scan = useScanCode('messages.home.scan_a_code', 'messages.home.scanning_a_code_uses_the');
  // Closes the sheet first and then goes on, so the sheet is not left open over the next screen or
  // when the user comes back.
  const then = (open: () => void) => () => {
    onClose();
    open();
  };
  const scanCode = async () => {
    // Runs on after the press handler has returned, because inBackground is given the promise and
    // the press does not wait for it.
    const shareCode = await scan();
    // No code, null or empty, means no navigation. A code is not redeemed here; it travels as a
    // route parameter and Discovery redeems it on arrival.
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
  /**
   * Finished text, not a message key, so callers translate before passing it.
   */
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

/**
 * The add button is positioned absolutely and gets its bottom distance inline, since that depends
 * on the tile's inset and not on the theme.
 */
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
