import { StyleSheet, Text, View } from 'react-native';
import { typography } from '#/ui/theme';
import type { Status } from '../core/messages';
import { CheckDouble, CheckSingle, ClockIcon, WarnCircleIcon } from './icons';
import { useTheme } from './ThemeProvider';

interface Props {
  status?: Status;
  /** The message's time of day. */
  time: string;
  /** A file that is too large can never be sent. */
  isTooLarge?: boolean;
}

const TEXTS: Record<Status, string> = {
  sending: 'Sending…',
  failed: 'Not sent · tap to try again',
  sent: 'Sent',
  delivered: 'Delivered',
  read: 'Read',
};

export const stateText = (status: Status, isTooLarge = false): string =>
  status === 'failed' && isTooLarge ? 'Not sent' : TEXTS[status];

/** How far one of the user's own messages has come; the row that holds it sends a failed one again. */
export function DeliveryState({ status, time, isTooLarge = false }: Props) {
  const { theme } = useTheme();
  if (!status) return null;
  const { Icon, size, color } = {
    sending: { Icon: ClockIcon, size: 12, color: theme.faint },
    failed: { Icon: WarnCircleIcon, size: 13, color: theme.danger },
    sent: { Icon: CheckSingle, size: 12, color: theme.faint },
    delivered: { Icon: CheckDouble, size: 12, color: theme.faint },
    read: { Icon: CheckDouble, size: 12, color: theme.readTick },
  }[status];
  const hasTime = status !== 'sending' && status !== 'failed';
  return (
    <View style={styles.line}>
      {hasTime && <Text style={[styles.text, { color: theme.faint }]}>{time}</Text>}
      <Icon color={color} size={size} />
      <Text style={[styles.text, { color }]}>{stateText(status, isTooLarge)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-end', gap: 5 },
  text: { ...typography.tiny, lineHeight: 15, fontVariant: ['tabular-nums'] },
});
