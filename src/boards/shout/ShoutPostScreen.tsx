import Ionicons from '@expo/vector-icons/Ionicons';
import { type RouteProp, useRoute } from '@react-navigation/native';
import { type ReactNode, useState } from 'react';
import { Text, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { isRefusal } from '#/api/http';
import { useLanguage } from '#/i18n';
import { type RootParamList, useMessagesTile, useSecureScreen, useStack } from '#/navigation';
import { InitialAvatar } from '#/ui/avatars';
import { useDraft } from '#/ui/drafts';
import { type IconName, ScreenContainer, ScreenHeader } from '#/ui/frame';
import { useLoaded } from '#/ui/loading';
import { ActionButton } from '#/ui/parts/ActionButton';
import { EmptyState } from '#/ui/parts/EmptyState';
import { NotLoaded } from '#/ui/parts/NotLoaded';
import { PageBody } from '#/ui/parts/PageBody';
import { RetryBox } from '#/ui/parts/RetryBox';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { showToast } from '#/ui/toast';
import { MoreButton } from '../parts/MoreButton';
import { AnswerSheet } from './AnswerSheet';
import { getAnswerTarget, getPost } from './client';
import { posterFacts, TYPE_LABEL, timeText } from './rules';
import { askToReport, ShoutReportSheet } from './ShoutReportSheet';
import { TypeTag } from './TypeTag';

/** The post, or null when the back end says that it has come down. */
const loadPost = async (token: string, postId: string) => {
  try {
    return { post: await getPost(postId, token), at: Date.now() };
  } catch (error) {
    if (isRefusal(error, 404, 410)) return { post: null, at: Date.now() };
    throw error;
  }
};

/** One shout in full. Its answer begins a private conversation. */
export function ShoutPostScreen() {
  const { postId } = useRoute<RouteProp<RootParamList, 'ShoutPost'>>().params;
  const styles = useStyles();
  const { theme } = useTheme();
  const { token } = useAuth();
  const { lang, t } = useLanguage();
  const { goBack, navigation } = useStack();
  const messages = useMessagesTile();
  const { value, error, isLoading, reload } = useLoaded(loadPost, postId);
  const answerTarget = useLoaded(getAnswerTarget, postId);
  const answer = useDraft(`shout.answer.${postId}`, '');
  const [answerError, setAnswerError] = useState<string | null>(null);
  const [sheet, setSheet] = useState<'answer' | 'report' | null>(null);
  useSecureScreen(true);

  const post = value?.post;
  const target = answerTarget.value;
  if (!post) {
    const tryAgain = () => void Promise.all([reload(), answerTarget.reload()]);
    return (
      <Frame onBack={goBack}>
        {value && !error ? (
          <EmptyState icon="megaphone-outline" title={t('shoutPost.this_shout_has_come_down')} />
        ) : (
          <NotLoaded error={error} onRetry={tryAgain} busy={isLoading} />
        )}
      </Frame>
    );
  }

  const { type, headline, note, area, expiresAt, poster } = post;
  const time = timeText(expiresAt, t, lang, value.at);

  function closeAnswer() {
    setSheet(null);
    setAnswerError(null);
    answer.clear();
  }

  function sendToMessages(firstMessage: string) {
    const { peer } = target ?? {};
    if (!peer) return setAnswerError(t('shoutPost.could_not_open_messages_try'));
    messages.open({ peerId: peer.id, peerHandle: peer.handle, postRef: postId, firstMessage });
    closeAnswer();
  }

  return (
    <Frame onBack={goBack}>
      <PageBody
        footer={
          target?.canAnswer ? (
            <ActionButton
              icon="chatbubble-outline"
              label={t('shoutPost.answer_name', { name: poster.name })}
              onPress={() => setSheet('answer')}
            />
          ) : (
            // No footer at all until there is something in it: the page would make room for one that grows.
            !target &&
            answerTarget.error && (
              <RetryBox message={answerTarget.error} onRetry={answerTarget.reload} busy={answerTarget.isLoading} />
            )
          )
        }
      >
        <View style={styles.tagRow}>
          <TypeTag>{t(TYPE_LABEL[type])}</TypeTag>
          {token && !post.isOwn && !target?.isOwn && (
            <MoreButton atEdge onPress={() => askToReport(headline, t, () => setSheet('report'))} />
          )}
        </View>
        <Text role="heading" style={styles.headline}>
          {headline}
        </Text>
        <View style={styles.facts}>
          <Fact icon={area ? 'location-outline' : 'globe-outline'} text={area || t('shoutPost.everywhere')} />
          {!!time && <Fact icon="time-outline" text={time} dim />}
        </View>
        {!!note && <Text style={styles.note}>{note}</Text>}
        <View style={styles.divider} />
        <View style={styles.poster}>
          <InitialAvatar name={poster.name} size={44} />
          <View style={styles.about}>
            <View style={styles.nameRow}>
              <Text style={styles.name}>{poster.name}</Text>
              {poster.verified !== false && <Ionicons name="checkmark-circle" size={17} color={theme.success} />}
            </View>
            <Text style={styles.small}>{posterFacts(poster)}</Text>
          </View>
        </View>
        <Text style={styles.small}>{t('shoutPost.poster_note', { name: poster.name })}</Text>
        <View style={styles.advice}>
          <Ionicons name="shield-checkmark" size={20} color={theme.success} />
          <Text style={styles.adviceText}>{t('shoutPost.meet_somewhere_public_first_shout')}</Text>
        </View>
      </PageBody>
      {sheet === 'answer' && (
        <AnswerSheet
          text={answer.value}
          onChangeText={answer.set}
          onClose={closeAnswer}
          onSend={sendToMessages}
          posterName={poster.name}
          type={type}
          typeLabel={target?.typeLabel || t(TYPE_LABEL[type])}
          headline={target?.headline || headline}
          error={answerError}
        />
      )}
      {sheet === 'report' && token && (
        <ShoutReportSheet
          postId={postId}
          onSent={() => {
            showToast(t('oveloReport.sent'));
            // The user may have left the page while the report was being sent.
            if (navigation.isFocused()) goBack();
          }}
          onClose={() => setSheet(null)}
        />
      )}
    </Frame>
  );
}

function Frame({ onBack, children }: { onBack: () => void; children: ReactNode }) {
  const { t } = useLanguage();
  return (
    <ScreenContainer>
      <ScreenHeader title={t('shoutPost.shout')} onBack={onBack} />
      {children}
    </ScreenContainer>
  );
}

function Fact({ icon, text, dim = false }: { icon: IconName; text: string; dim?: boolean }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const color = dim ? theme.textSecondary : theme.textPrimary;
  return (
    <View style={styles.fact}>
      <Ionicons name={icon} size={18} color={color} />
      <Text style={[styles.factText, { color }]}>{text}</Text>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  /** The button's touch target reaches beyond the line that it stands in. */
  tagRow: { minHeight: 48, marginVertical: -14, flexDirection: 'row', alignItems: 'center' },
  headline: { ...typography.h2, lineHeight: 30, color: theme.textPrimary },
  facts: { gap: spacing.sm },
  fact: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  factText: { flex: 1, ...typography.body, lineHeight: 22 },
  note: { ...typography.body, lineHeight: 22, color: theme.textPrimary },
  divider: { height: 1, backgroundColor: theme.border },
  poster: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  about: { flex: 1 },
  nameRow: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  name: { ...typography.bodyBold, flexShrink: 1, lineHeight: 22, color: theme.textPrimary },
  small: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  advice: {
    flexDirection: 'row',
    gap: 10,
    padding: 14,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  },
  adviceText: { flex: 1, ...typography.body, lineHeight: 22, color: theme.textPrimary },
}));
