import { type RouteProp, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { ThreadList } from '#/ui/parts/ThreadList';
import { typography } from '#/ui/theme';
import type { ChatMessage } from '../../chat/records';
import { useChat } from '../../chat/useChat';
import { type MessengerRoutes, useMessengerStack } from '../../navigation/routes';
import { AppHeader, Button, Screen } from '../../ui/kit';
import { themedStyles } from '../../ui/ThemeProvider';
import { useT } from '../../ui/text';
import { beginningOf } from '../rows/LongText';
import { sealedText } from '../rows/oneTime';
import { attachmentsOf, MAX_REPORT_MESSAGES, reportable } from './report';

/** Chooses what goes with a report. */
export function SelectReportMessages() {
  const styles = useStyles();
  const t = useT();
  const { goBack, popTo } = useMessengerStack();
  const { peerId, handle, preselectedIds } = useRoute<RouteProp<MessengerRoutes, 'SelectReportMessages'>>().params;
  const messages = useChat((chat) => reportable(chat.messagesFor(peerId)));
  const [chosen, setChosen] = useState<ReadonlySet<string>>(() => new Set(preselectedIds));
  const attachments = attachmentsOf(messages, chosen);

  const toggle = (id: string) => {
    const next = new Set(chosen);
    if (!next.delete(id) && next.size < MAX_REPORT_MESSAGES) next.add(id);
    setChosen(next);
  };
  return (
    <Screen>
      <AppHeader title={t('messages.conversationDetail.choose_messages')} onBack={goBack} />
      {messages.length === 0 ? (
        <View style={styles.empty}>
          <Text style={styles.emptyText}>{t('messages.conversationDetail.no_messages_to_attach')}</Text>
        </View>
      ) : (
        <ThreadList
          items={messages}
          renderItem={(message) => (
            <Choice message={message} isChosen={chosen.has(message.id)} onPress={() => toggle(message.id)} />
          )}
          contentContainerStyle={styles.list}
        />
      )}
      <View style={styles.bar}>
        <Text style={styles.count}>{t('messages.conversationDetail.n_chosen', { count: attachments.length })}</Text>
        <Button
          label={t('messages.conversationDetail.attach_n', { count: attachments.length })}
          onPress={() => popTo('Report', { peerId, handle, attached: attachments }, { merge: true })}
        />
      </View>
    </Screen>
  );
}

/** Enough to recognise a message by. */
const MOST_SHOWN = 500;

function Choice({ message, isChosen, onPress }: { message: ChatMessage; isChosen: boolean; onPress: () => void }) {
  const styles = useStyles();
  const { out, text, oneTime } = message;
  // A message that opens once is not read here.
  const isSealed = oneTime && !out;
  const beginning = text.length > MOST_SHOWN ? `${beginningOf(text, MOST_SHOWN)}…` : text;
  const shown = isSealed ? sealedText(message) : beginning;
  return (
    <Pressable role="checkbox" aria-checked={isChosen} aria-label={shown} onPress={onPress} style={styles.choice}>
      <View style={[styles.mark, isChosen && styles.chosen]} />
      <View style={[styles.bubble, out && styles.own]}>
        <Text style={[styles.text, out && styles.ownText]}>{shown}</Text>
      </View>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  empty: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 32 },
  emptyText: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  list: { padding: 14, gap: 8 },
  choice: { minHeight: 48, flexDirection: 'row', alignItems: 'center', gap: 12 },
  mark: { width: 22, height: 22, borderRadius: 11, borderWidth: 2, borderColor: theme.border },
  chosen: { borderColor: theme.accent, backgroundColor: theme.accent },
  bubble: {
    flexShrink: 1,
    marginRight: 'auto',
    paddingHorizontal: 13,
    paddingVertical: 8,
    borderRadius: 16,
    backgroundColor: theme.bubbleIn,
  },
  own: { marginRight: 0, marginLeft: 'auto', backgroundColor: theme.bubbleOut },
  text: { ...typography.body, lineHeight: 21, color: theme.bubbleInText },
  ownText: { color: theme.bubbleOutText },
  bar: { paddingVertical: 12, borderTopWidth: 1, borderTopColor: theme.hairline, backgroundColor: theme.bar },
  count: { ...typography.small, lineHeight: 19, textAlign: 'center', color: theme.textSecondary },
}));
