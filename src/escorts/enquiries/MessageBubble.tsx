import { Pressable, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { longPress } from '#/ui/reader';
import { radius, themedStyles, typography } from '#/ui/theme';
import type { EnquiryMessage } from './client';
import { timeLabel } from './labels';

interface Props {
  message: EnquiryMessage;
  /** Opens what can be done about a member's message. */
  onMore(message: EnquiryMessage): void;
}

export function MessageBubble({ message, onMore }: Props) {
  const t = useT();
  const styles = useStyles();
  if (message.removed) return <Text style={styles.removed}>{t('escortsThread.this_message_was_removed_by')}</Text>;
  const isMine = message.sender === 'me';
  const words = <Text style={[styles.text, isMine && styles.ownText]}>{message.body}</Text>;
  return (
    <View style={[styles.message, isMine && styles.own]}>
      {isMine ? (
        <View style={[styles.bubble, styles.ownBubble]}>{words}</View>
      ) : (
        <Pressable {...longPress(() => onMore(message))} style={styles.bubble}>
          {words}
        </Pressable>
      )}
      <Text style={styles.time}>{timeLabel(message.created_at)}</Text>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  message: { maxWidth: '80%', alignSelf: 'flex-start', alignItems: 'flex-start', gap: 2, paddingVertical: 4 },
  own: { alignSelf: 'flex-end', alignItems: 'flex-end' },
  bubble: {
    maxWidth: '100%',
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: radius.lg,
    borderBottomLeftRadius: radius.sm,
    backgroundColor: theme.surface,
  },
  ownBubble: {
    borderBottomLeftRadius: radius.lg,
    borderBottomRightRadius: radius.sm,
    backgroundColor: theme.accent,
  },
  text: { ...typography.body, lineHeight: 22, color: theme.textPrimary },
  ownText: { color: theme.accentInk },
  time: { ...typography.caption, lineHeight: 18, color: theme.textSecondary },
  removed: {
    alignSelf: 'center',
    marginVertical: 4,
    paddingHorizontal: 14,
    paddingVertical: 8,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: theme.border,
    borderRadius: radius.md,
    ...typography.body,
    lineHeight: 22,
    fontStyle: 'italic',
    color: theme.textSecondary,
  },
}));
