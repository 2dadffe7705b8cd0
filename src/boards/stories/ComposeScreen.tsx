import Ionicons from '@expo/vector-icons/Ionicons';
import { useEffect, useRef, useState } from 'react';
import { type ScrollView, Text, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { useDraft } from '#/ui/drafts';
import { useSending } from '#/ui/loading';
import { ActionButton } from '#/ui/parts/ActionButton';
import { PageBody } from '#/ui/parts/PageBody';
import { TextArea } from '#/ui/parts/TextArea';
import { SaidText } from '#/ui/reader';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { createPost } from './client';
import { OveloPage } from './OveloPage';
import { canSend, LONG_STORY, LONGEST_STORY } from './rules';

/** Writes one story. It is read by a moderator before anybody else sees it. */
export function ComposeScreen() {
  const styles = useStyles();
  const { theme } = useTheme();
  const { token } = useAuth();
  const { navigate } = useStack();
  const t = useT();
  const draft = useDraft('ovelo.story', '');
  const sending = useSending('ovelo.story');
  const isSending = sending.isBusy;
  const { failure } = sending;
  // What has failed before this visit shows only with the text that it is about.
  const [past] = useState(failure?.about === draft.value.trim() ? null : failure?.error);
  const refusal = failure?.error === past ? undefined : failure?.error;
  const [isSent, setSent] = useState(false);
  const scroll = useRef<ScrollView>(null);
  useSecureScreen(true);

  // A long story fills the window, with the refusal below it.
  useEffect(() => {
    if (refusal) scroll.current?.scrollToEnd();
  }, [refusal]);

  async function send() {
    const story = draft.value.trim();
    if (!canSend(story)) return;
    const outcome = await sending.send(story, createPost(token, story));
    if (outcome?.end !== 'done') return;
    draft.clearSent(draft.value);
    setSent(true);
  }

  if (isSent) {
    return (
      <OveloPage tab="OveloCompose" title={t('oveloNav.write')}>
        <View style={styles.page}>
          <PageBody
            centred
            footer={
              <>
                <ActionButton label={t('compose.back_to_ovelo')} onPress={() => navigate('Ovelo')} />
                <ActionButton plain label={t('compose.write_another')} onPress={() => setSent(false)} />
              </>
            }
          >
            <Ionicons name="hourglass-outline" size={56} color={theme.soon} />
            <Text role="heading" style={styles.title}>
              {t('compose.your_story_is_in_review')}
            </Text>
            <Text style={styles.text}>{t('compose.every_story_is_read_before')}</Text>
          </PageBody>
        </View>
      </OveloPage>
    );
  }

  const { length } = draft.value;
  return (
    <OveloPage tab="OveloCompose" title={t('oveloNav.write')}>
      <View style={styles.page}>
        <PageBody
          scrollRef={scroll}
          footer={
            <ActionButton
              label={t('compose.submit_for_review')}
              busy={isSending}
              disabled={!canSend(draft.value)}
              onPress={send}
            />
          }
        >
          <View>
            <TextArea
              autoFocus
              value={draft.value}
              onChangeText={draft.set}
              readOnly={isSending}
              maxLength={LONGEST_STORY}
              placeholder={t('compose.share_your_story_no_names')}
              aria-label={t('compose.share_your_story_no_names')}
              style={styles.story}
            />
            <Text style={[styles.counter, length > LONG_STORY && styles.long]}>
              {length} / {LONGEST_STORY}
            </Text>
          </View>
          {refusal && (
            <View style={styles.refusal}>
              <View style={styles.reason}>
                <Ionicons name="alert-circle" size={20} color={theme.danger} />
                <SaidText style={styles.message}>{refusal.message}</SaidText>
              </View>
              {refusal.code === 'phone_number_blocked' && (
                <ActionButton tone="danger" label={t('compose.go_to_caveo')} onPress={() => navigate('Search')} />
              )}
            </View>
          )}
          <Text style={styles.note}>{t('compose.stories_are_anonymous_to_readers')}</Text>
        </PageBody>
      </View>
    </OveloPage>
  );
}

const useStyles = themedStyles((theme) => ({
  page: { flex: 1, paddingHorizontal: spacing.lg },
  story: { minHeight: 200 },
  counter: {
    marginTop: 6,
    ...typography.small,
    lineHeight: 19,
    fontVariant: ['tabular-nums'],
    textAlign: 'right',
    color: theme.textSecondary,
  },
  long: { color: theme.soon },
  refusal: {
    gap: 12,
    padding: 14,
    borderWidth: 1,
    borderColor: theme.dangerBorder,
    borderRadius: radius.md,
    backgroundColor: theme.dangerBg,
  },
  reason: { flexDirection: 'row', gap: 10 },
  message: { flex: 1, ...typography.body, lineHeight: 22, color: theme.textPrimary },
  note: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  title: { ...typography.h2, textAlign: 'center', color: theme.textPrimary },
  text: { ...typography.body, lineHeight: 23, textAlign: 'center', color: theme.textSecondary },
}));
