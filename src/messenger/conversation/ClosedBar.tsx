import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { inBackground } from '#/base/inBackground';
import { typography } from '#/ui/theme';
import { useChat } from '../chat/useChat';
import { blockedWhen } from '../ui/blockedWhen';
import { themedStyles } from '../ui/ThemeProvider';
import { useLang, useT } from '../ui/text';
import { radius } from '../ui/tokens';

interface Answer {
  label: string;
  onPress: () => void;
  isMain?: boolean;
}

/** Stands in place of the composer while nothing can be written. */
function ClosedBar({ note, answers }: { note: string; answers: readonly Answer[] }) {
  const styles = useStyles();
  return (
    <View style={styles.bar}>
      <Text style={styles.note}>{note}</Text>
      <View style={styles.answers}>
        {answers.map(({ label, onPress, isMain }) => (
          <Pressable
            key={label}
            role="button"
            onPress={onPress}
            style={({ pressed }) => [styles.answer, isMain && styles.main, pressed && styles.pressed]}
          >
            <Text style={[styles.label, isMain && styles.mainLabel]}>{label}</Text>
          </Pressable>
        ))}
      </View>
    </View>
  );
}

interface RequestProps {
  handle: string;
  onAccept: () => void;
  onBlock: () => void;
}

/** For the first messages of a person who was not accepted yet. */
export function RequestBar({ handle, onAccept, onBlock }: RequestProps) {
  const t = useT();
  return (
    <ClosedBar
      note={t('messages.conversation.request_note', { handle })}
      answers={[
        { label: t('messages.conversation.block'), onPress: onBlock },
        { label: t('messages.conversation.accept'), onPress: onAccept, isMain: true },
      ]}
    />
  );
}

/** A blocked person would get what is written here, and their answer would never arrive. */
export function BlockedBar({ peer, blockedAt }: { peer: string; blockedAt: number }) {
  const t = useT();
  const lang = useLang();
  const { unblock } = useChat();
  const [now] = useState(Date.now);
  return (
    <ClosedBar
      note={`${blockedWhen(blockedAt, now, t, lang)}\n${t('messages.settingsDetail.they_cant_message_you_and')}`}
      answers={[{ label: t('messages.settingsDetail.unblock'), onPress: () => inBackground(unblock(peer)) }]}
    />
  );
}

const useStyles = themedStyles((theme) => ({
  bar: { gap: 12, padding: 16, borderTopWidth: 1, borderTopColor: theme.hairline, backgroundColor: theme.bar },
  note: { ...typography.small, lineHeight: 19, textAlign: 'center', color: theme.textSecondary },
  answers: { flexDirection: 'row', gap: 10 },
  answer: {
    flex: 1,
    minHeight: 50,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.card,
    borderWidth: 1,
    borderColor: theme.border,
  },
  main: { borderColor: theme.accent, backgroundColor: theme.accent },
  pressed: { opacity: 0.7 },
  label: { ...typography.bodyBold, lineHeight: 22, color: theme.text },
  mainLabel: { color: theme.accentInk },
}));
