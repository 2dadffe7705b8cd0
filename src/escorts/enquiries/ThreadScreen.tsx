import Ionicons from '@expo/vector-icons/Ionicons';
import { type RouteProp, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { ActivityIndicator, Pressable, Text, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { settle } from '#/api/outcome';
import escortsIcon from '#/assets/images/escorts-icon-512.png';
import { useLanguage, useT } from '#/i18n';
import { type RootParamList, useSecureScreen, useStack } from '#/navigation';
import { showSecureAlert } from '#/ui/modal';
import { NotLoaded } from '#/ui/parts/NotLoaded';
import { SubAppPage } from '#/ui/parts/SubAppPage';
import { TextArea } from '#/ui/parts/TextArea';
import { ThreadList } from '#/ui/parts/ThreadList';
import { SaidText } from '#/ui/reader';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { askToBlock } from './askToBlock';
import { blockConversation, type EnquiryMessage } from './client';
import { EscortsReportSheet, type ReportTarget } from './EscortsReportSheet';
import { dayLabel, firstOfDays, isClosed } from './labels';
import { MessageBubble } from './MessageBubble';
import { useEnquiryThread } from './useEnquiryThread';

/** One enquiry: the provider reads what a member has written, and answers. */
export function EscortsThreadScreen() {
  const {
    conversationId,
    counterpartyName: name,
    status,
  } = useRoute<RouteProp<RootParamList, 'EscortsThread'>>().params;
  const { lang, t } = useLanguage();
  const styles = useStyles();
  const { token } = useAuth();
  const { goBack } = useStack();
  const thread = useEnquiryThread(conversationId);
  const [reported, setReported] = useState<ReportTarget | null>(null);
  useSecureScreen(true);
  const { messages, error } = thread;

  const startsOfDays = firstOfDays(messages ?? []);

  function offerActions({ id }: EnquiryMessage) {
    const reportMessage = t('escortsReport.report_message');
    const reportMember = t('escortsReport.report_name', { name });
    showSecureAlert(t('escortsReport.message_from', { name }), undefined, [
      {
        text: reportMessage,
        onPress: () => setReported({ title: reportMessage, name, targetType: 'message', targetRef: id }),
      },
      {
        text: reportMember,
        onPress: () =>
          setReported({ title: reportMember, name, targetType: 'conversation', targetRef: conversationId }),
      },
      {
        text: t('escortsBlock.block_name', { name }),
        style: 'destructive',
        onPress: () =>
          askToBlock(name, t, async () => {
            const outcome = await settle(blockConversation(token, conversationId));
            if (outcome.end === 'done') goBack();
            return outcome;
          }),
      },
      { text: t('common.cancel'), style: 'cancel' },
    ]);
  }

  return (
    <SubAppPage title={name} logo={escortsIcon} onBack={goBack}>
      {messages && messages.length > 0 ? (
        <ThreadList
          items={messages}
          renderItem={(message) => (
            <View>
              {startsOfDays.has(message.id) && <Text style={styles.day}>{dayLabel(message.created_at, lang)}</Text>}
              <MessageBubble message={message} onMore={offerActions} />
            </View>
          )}
          lastOwn={messages.findLast(({ sender }) => sender === 'me')?.id}
          contentContainerStyle={styles.list}
        />
      ) : (
        <View style={styles.fill}>
          {messages ? (
            <Text style={styles.none}>{t('escortsThread.no_messages_yet')}</Text>
          ) : (
            <NotLoaded
              error={error}
              retryLabel={t('escortsThread.tap_to_retry')}
              busy={thread.isLoading}
              onRetry={thread.reload}
            />
          )}
        </View>
      )}
      {isClosed({ status }) ? (
        <Text style={styles.closed}>{t('escortsThread.this_conversation_is_closed')}</Text>
      ) : (
        <Composer {...thread} />
      )}
      {reported && <EscortsReportSheet target={reported} onClose={() => setReported(null)} />}
    </SubAppPage>
  );
}

type ComposerProps = Pick<
  ReturnType<typeof useEnquiryThread>,
  'reply' | 'setReply' | 'isSending' | 'hasFailed' | 'send'
>;

function Composer({ reply, setReply, isSending, hasFailed, send }: ComposerProps) {
  const t = useT();
  const styles = useStyles();
  const { theme } = useTheme();
  const canSend = reply.trim() !== '' && !isSending;
  return (
    <View style={styles.composer}>
      {hasFailed && <SaidText style={styles.failure}>{t('escortsThread.couldnt_send_try_again')}</SaidText>}
      <View style={styles.line}>
        <TextArea
          aria-label={t('escortsThread.reply')}
          placeholder={t('escortsThread.reply')}
          value={reply}
          onChangeText={setReply}
          editable={!isSending}
          style={styles.field}
        />
        <Pressable
          role="button"
          aria-label={t('escortsThread.reply')}
          aria-busy={isSending}
          disabled={!canSend}
          onPress={() => void send()}
          style={[styles.send, canSend && styles.ready]}
        >
          {isSending ? (
            <ActivityIndicator aria-hidden color={theme.accent} />
          ) : (
            <Ionicons name="arrow-up" size={22} color={canSend ? theme.accentInk : theme.textMuted} />
          )}
        </Pressable>
      </View>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  fill: { flex: 1 },
  list: { paddingHorizontal: spacing.md, paddingVertical: spacing.sm },
  none: {
    ...typography.body,
    lineHeight: 22,
    marginVertical: 'auto',
    padding: spacing.lg,
    textAlign: 'center',
    color: theme.textSecondary,
  },
  day: {
    paddingTop: 12,
    paddingBottom: 4,
    ...typography.caption,
    lineHeight: 18,
    textAlign: 'center',
    color: theme.textSecondary,
  },
  closed: {
    padding: spacing.md,
    ...typography.body,
    lineHeight: 22,
    textAlign: 'center',
    color: theme.textSecondary,
    borderTopWidth: 1,
    borderColor: theme.border,
  },
  composer: {
    gap: spacing.xs,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderTopWidth: 1,
    borderColor: theme.border,
  },
  failure: { ...typography.body, lineHeight: 22, color: theme.dangerText },
  line: { flexDirection: 'row', alignItems: 'flex-end', gap: spacing.sm },
  field: { flex: 1, minHeight: 48, maxHeight: 132, paddingVertical: 11, borderRadius: radius.lg },
  send: {
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 24,
    backgroundColor: theme.ringTrack,
  },
  ready: { backgroundColor: theme.accent },
}));
