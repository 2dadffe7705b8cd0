import { Pressable, Text, View } from 'react-native';
import { LongList } from '#/ui/parts/LongList';
import { typography } from '#/ui/theme';
import { callLabel, isMissed } from '../calls/callLog';
import type { CallLogEntry } from '../chat/records';
import { useChat } from '../chat/useChat';
import { useMessengerStack } from '../navigation/routes';
import { LockIcon, PhoneIcon } from '../ui/icons';
import { initialOf } from '../ui/people';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { grid, radius } from '../ui/tokens';
import { ListRow, RowTitle } from './ListRow';
import { EmptyPage, ListAvatar, Time, useListRoom } from './parts';
import { stubFor } from './stubs';

/** The calls of this phone, newest first. */
export function CallsTab() {
  const styles = useStyles();
  const { theme } = useTheme();
  const room = useListRoom();
  const isAvailable = useChat((chat) => chat.callsAvailable);
  const log = useChat((chat) => chat.callLog());
  if (!isAvailable) {
    return (
      <View style={styles.notice}>
        <LockIcon color={theme.ok} size={24} />
        <Text role="heading" style={styles.noticeTitle}>
          Encrypted voice calls
        </Text>
        <View style={styles.soon}>
          <View style={styles.dot} />
          <Text style={styles.soonText}>Coming soon</Text>
        </View>
        <Text style={styles.noticeText}>
          Same keys as your messages. No number is shared, and you can only call people you have saved.
        </Text>
      </View>
    );
  }
  if (log.length === 0) {
    return (
      <EmptyPage
        icon={PhoneIcon}
        title="No calls yet"
        text="Your voice calls appear here. This list stays on this phone and is never backed up."
      />
    );
  }
  return (
    <LongList
      items={log}
      renderItem={(call) => <CallRow call={call} hasLine={call.id !== log[0]?.id} />}
      contentContainerStyle={{ paddingBottom: room }}
    />
  );
}

function CallRow({ call, hasLine }: { call: CallLogEntry; hasLine: boolean }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { navigate } = useMessengerStack();
  const { placeCall } = useChat();
  const { peerId, direction, outcome, durationMs, shownAt } = call;
  const handle = useChat((chat) => chat.handleFor(peerId));
  const saved = useChat((chat) => chat.nameFor(peerId));
  const colorIndex = useChat((chat) => chat.personFor(peerId)?.colorIndex) ?? 0;
  const photo = useChat((chat) => chat.photoFor(peerId));
  const name = saved ?? handle;
  const initial = initialOf(name);
  const missed = isMissed(direction, outcome);
  const ink = missed ? theme.danger : theme.muted;
  return (
    <ListRow
      avatar={<ListAvatar label={initial} colorIndex={colorIndex} photo={photo} />}
      hasLine={hasLine}
      button={
        <Pressable
          role="button"
          aria-label="Call back"
          hitSlop={6}
          onPress={() => placeCall(peerId)}
          style={({ pressed }) => [styles.callBack, pressed && styles.pressed]}
        >
          <PhoneIcon color={theme.accent} size={18} />
        </Pressable>
      }
      onPress={() => navigate('Conversation', { conversation: stubFor(peerId, handle, { initial, colorIndex }) })}
    >
      <RowTitle name={name} color={missed ? theme.danger : undefined}>
        <Time at={shownAt} />
      </RowTitle>
      <View style={styles.second}>
        <View style={direction === 'out' && styles.turned}>
          <PhoneIcon color={ink} size={13} />
        </View>
        <Text numberOfLines={1} style={[styles.label, { color: ink }]}>
          {callLabel(direction, outcome, durationMs)}
        </Text>
      </View>
    </ListRow>
  );
}

const useStyles = themedStyles((theme) => ({
  notice: {
    gap: 10,
    margin: grid.screenX,
    padding: 18,
    borderRadius: radius.card,
    borderWidth: 1,
    borderColor: theme.border,
    backgroundColor: theme.surface2,
  },
  noticeTitle: { ...typography.h3, lineHeight: 26, color: theme.text },
  soon: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: theme.accent },
  soonText: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  noticeText: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  pressed: { opacity: 0.6 },
  second: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  turned: { transform: [{ rotate: '135deg' }] },
  label: { flex: 1, ...typography.small, lineHeight: 18 },
  callBack: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 13,
    borderWidth: 1,
    borderColor: theme.border,
  },
}));
