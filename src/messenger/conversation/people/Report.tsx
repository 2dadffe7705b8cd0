import { type RouteProp, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { ActivityIndicator, Pressable, Text, View } from 'react-native';
import { SaidText } from '#/ui/reader';
import { typography } from '#/ui/theme';
import { type MessengerRoutes, useMessengerStack } from '../../navigation/routes';
import { AppHeader, Button, Form, Radio, Screen, TextField } from '../../ui/kit';
import { themedStyles, useTheme } from '../../ui/ThemeProvider';
import { useT } from '../../ui/text';
import { radius } from '../../ui/tokens';
import { MAX_REPORT_TEXT, REASONS } from './report';
import { useReport } from './useReport';

/** Reports a person to the operator's team, with the text written here and the messages that were chosen. */
export function Report() {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { goBack, navigate } = useMessengerStack();
  const { peerId, handle, attached = [] } = useRoute<RouteProp<MessengerRoutes, 'Report'>>().params;
  const { state, failure, send } = useReport();
  const [reason, setReason] = useState<string | null>(null);
  const [text, setText] = useState('');
  const [blocksToo, setBlocks] = useState(true);
  const hasFailed = state === 'failed';

  const submit = () => {
    if (!reason) return;
    const messages = attached.map(({ from, body, ts }) => ({ from, body, ts }));
    void send({ reportedUserId: peerId, reportedHandle: handle, reason, text, messages }, blocksToo);
  };

  return (
    <Screen>
      <AppHeader title={t('messages.conversationDetail.report_handle', { handle })} onBack={goBack} />
      <Form style={styles.column}>
        <Text role="heading" style={styles.title}>
          {t('messages.conversationDetail.whats_happened')}
        </Text>
        <View role="radiogroup" style={styles.reasons}>
          {REASONS.map(({ code, urgent, label }) => (
            <Pressable
              key={code}
              role="radio"
              aria-checked={code === reason}
              onPress={() => setReason(code)}
              style={({ pressed }) => [styles.reason, urgent && styles.urgent, pressed && styles.pressed]}
            >
              <Text style={styles.reasonLabel}>{t(label)}</Text>
              <Radio on={code === reason} />
            </Pressable>
          ))}
        </View>
        <TextField
          aria-label={t('messages.conversationDetail.tell_us_what_happened_in')}
          placeholder={t('messages.conversationDetail.tell_us_what_happened_in')}
          multiline
          maxLength={MAX_REPORT_TEXT}
          value={text}
          onChangeText={setText}
          style={styles.text}
        />
        <Pressable
          role="button"
          onPress={() => {
            const preselectedIds = attached.map(({ id }) => id);
            if (peerId) navigate('SelectReportMessages', { peerId, handle, preselectedIds });
          }}
          style={({ pressed }) => [styles.attach, pressed && styles.pressed]}
        >
          <Text style={styles.attachLabel}>
            {attached.length === 0
              ? t('messages.conversationDetail.attach_messages')
              : t('messages.conversationDetail.messages_attached', { count: attached.length })}
          </Text>
          {attached.length > 0 && <Text style={styles.change}>{t('messages.conversationDetail.attach_change')}</Text>}
        </Pressable>
        <Pressable
          role="checkbox"
          aria-checked={blocksToo}
          onPress={() => setBlocks(!blocksToo)}
          style={({ pressed }) => [styles.block, pressed && styles.pressed]}
        >
          <View style={[styles.box, blocksToo && styles.ticked]}>
            {blocksToo && <Text style={styles.tick}>✓</Text>}
          </View>
          <Text style={styles.reasonLabel}>{t('messages.conversationDetail.block_handle_as_well', { handle })}</Text>
        </Pressable>
        <Text style={styles.note}>{t('messages.conversationDetail.we_cant_read_your_messages')}</Text>
        {state === 'sending' && <ActivityIndicator color={theme.accent} style={styles.sending} />}
        {hasFailed && <SaidText style={styles.failure}>{failure}</SaidText>}
        <Button
          kind="danger"
          label={t(hasFailed ? 'messages.shareCode.try_again' : 'messages.conversationDetail.send_report')}
          onPress={submit}
        />
      </Form>
    </Screen>
  );
}

const useStyles = themedStyles((theme) => ({
  column: { paddingTop: 16, paddingBottom: 24 },
  title: { ...typography.h2, lineHeight: 30, marginHorizontal: 18, color: theme.text },
  reasons: { gap: 6, marginHorizontal: 18, marginTop: 14 },
  reason: {
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: radius.card,
    backgroundColor: theme.surface,
  },
  urgent: { backgroundColor: '#2a1219' },
  pressed: { opacity: 0.6 },
  reasonLabel: { flex: 1, ...typography.body, lineHeight: 21, color: theme.text },
  text: { minHeight: 110, marginTop: 14, textAlignVertical: 'top' },
  attach: {
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginHorizontal: 18,
    marginTop: 12,
    paddingHorizontal: 14,
    borderRadius: radius.card,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: theme.border,
  },
  attachLabel: { flex: 1, ...typography.body, lineHeight: 21, color: theme.text },
  change: { ...typography.bodyBold, lineHeight: 22, color: theme.accent },
  block: { minHeight: 50, flexDirection: 'row', alignItems: 'center', gap: 12, marginHorizontal: 18, marginTop: 8 },
  box: {
    width: 22,
    height: 22,
    borderRadius: 6,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
    borderColor: theme.border,
  },
  ticked: { borderColor: theme.accent, backgroundColor: theme.accent },
  tick: { ...typography.small, fontWeight: '700', lineHeight: 16, color: theme.accentInk },
  note: { marginHorizontal: 18, marginTop: 8, ...typography.small, lineHeight: 19, color: theme.textSecondary },
  sending: { marginTop: 14 },
  failure: { marginHorizontal: 18, marginTop: 14, ...typography.body, lineHeight: 22, color: theme.danger },
}));
