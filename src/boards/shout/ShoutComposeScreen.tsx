import Ionicons from '@expo/vector-icons/Ionicons';
import { type RouteProp, useRoute } from '@react-navigation/native';
import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { type RootParamList, useSecureScreen, useStack } from '#/navigation';
import { type IconName, ScreenContainer, ScreenHeader } from '#/ui/frame';
import { AppTextInput } from '#/ui/kit/AppTextInput';
import { showSecureAlert } from '#/ui/modal';
import { ActionButton } from '#/ui/parts/ActionButton';
import { Chip } from '#/ui/parts/Chip';
import { PageBody } from '#/ui/parts/PageBody';
import { TextArea } from '#/ui/parts/TextArea';
import { useColumn } from '#/ui/parts/useColumn';
import { Waiting } from '#/ui/parts/Waiting';
import { SaidText } from '#/ui/reader';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { SHOUT_TYPES } from './client';
import { checkGuardrails, type GuardrailHit, LONGEST_HEADLINE, LONGEST_NOTE, TYPE_LABEL, textOf } from './rules';
import { useCompose } from './useCompose';

/** Writes a shout and checks it against the guardrails while it is typed. */
export function ShoutComposeScreen() {
  const { params } = useRoute<RouteProp<RootParamList, 'ShoutCompose'>>();
  return <ComposePage key={params?.editId} editId={params?.editId} />;
}

function ComposePage({ editId }: { editId: string | undefined }) {
  const styles = useStyles();
  const { goBack } = useStack();
  const t = useT();
  const compose = useCompose(editId);
  const { draft, change } = compose;
  useSecureScreen(true);

  if (compose.result) return <SentPage isLive={compose.result === 'live'} />;

  function leave() {
    if (!compose.isEntered) return goBack();
    showSecureAlert('Discard this shout?', 'You have written something that has not been put up.', [
      { text: 'Keep editing', style: 'cancel' },
      {
        text: 'Discard',
        style: 'destructive',
        onPress() {
          compose.discard();
          goBack();
        },
      },
    ]);
  }

  const header = (
    <ScreenHeader title={t(editId ? 'shoutCompose.edit_and_resend' : 'shout.put_up_a_shout_2')} onBack={leave} />
  );
  if (compose.isPrefilling) {
    return (
      <ScreenContainer>
        {header}
        <Waiting />
      </ScreenContainer>
    );
  }

  const hits = checkGuardrails(textOf(draft));
  const blocked = hits.find(({ blocking }) => blocking);
  return (
    <ScreenContainer>
      {header}
      <PageBody
        footer={
          <>
            {blocked && <GuardrailNotice {...blocked} />}
            {compose.error && <SaidText style={styles.error}>{compose.error}</SaidText>}
            <ActionButton
              label={t(editId ? 'shoutCompose.send_again' : 'shoutCompose.put_it_up')}
              busy={compose.isSending}
              disabled={blocked !== undefined}
              onPress={compose.send}
            />
          </>
        }
      >
        {!!draft.rejectionReason && (
          <Notice
            icon="information-circle"
            tone="soon"
            text={t('shoutCompose.rejected_banner', { reason: draft.rejectionReason })}
          />
        )}
        <View style={styles.group}>
          <Text style={styles.label}>{t('shoutCompose.what_is_it')}</Text>
          <View role="radiogroup" aria-label={t('shoutCompose.what_is_it')} style={styles.types}>
            {SHOUT_TYPES.map((type) => (
              <TypeChoice
                key={type}
                label={t(TYPE_LABEL[type])}
                description={t(`shoutCompose.desc_${type}`)}
                isChosen={draft.type === type}
                onPress={() => change({ type })}
              />
            ))}
          </View>
        </View>
        {draft.type === 'stay' && (
          <View role="radiogroup" aria-label={t(TYPE_LABEL.stay)} style={styles.segments}>
            {[false, true].map((offering) => (
              <Chip
                key={String(offering)}
                role="radio"
                label={t(offering ? 'shoutCompose.i_have_somewhere' : 'shoutCompose.i_need_somewhere')}
                isChosen={draft.offering === offering}
                onPress={() => change({ offering })}
                style={styles.segment}
              />
            ))}
          </View>
        )}
        <View style={styles.group}>
          <View style={styles.labelRow}>
            <Text style={styles.label}>{t('shoutCompose.headline')}</Text>
            <Text style={styles.counter}>
              {draft.headline.length}/{LONGEST_HEADLINE}
            </Text>
          </View>
          <AppTextInput
            autoCorrect
            spellCheck
            readOnly={compose.isSending}
            value={draft.headline}
            onChangeText={(headline) => change({ headline })}
            maxLength={LONGEST_HEADLINE}
            placeholder={t('shoutCompose.one_line_say_the_thing')}
            aria-label={t('shoutCompose.headline')}
          />
        </View>
        <View style={styles.group}>
          <Text style={styles.label}>
            {t('shoutCompose.anything_else')} <Text style={styles.optional}>{t('shoutCompose.optional')}</Text>
          </Text>
          <TextArea
            readOnly={compose.isSending}
            value={draft.note}
            onChangeText={(note) => change({ note })}
            maxLength={LONGEST_NOTE}
            placeholder={t('shoutCompose.a_sentence_or_two_if')}
            aria-label={t('shoutCompose.anything_else')}
            style={styles.note}
          />
        </View>
        {hits.map((hit) => hit !== blocked && <GuardrailNotice key={hit.code} {...hit} />)}
        <Notice icon="shield-checkmark" text={t('shoutCompose.a_person_reads_every_shout')} />
      </PageBody>
    </ScreenContainer>
  );
}

interface ChoiceProps {
  label: string;
  description: string;
  isChosen: boolean;
  onPress(): void;
}

function TypeChoice({ label, description, isChosen, onPress }: ChoiceProps) {
  const styles = useStyles();
  const column = useColumn(96);
  return (
    <View style={[styles.type, column]}>
      <Chip role="radio" label={label} isChosen={isChosen} onPress={onPress} style={styles.choice} />
      <Text style={styles.description}>{description}</Text>
    </View>
  );
}

const GuardrailNotice = ({ blocking, message }: GuardrailHit) => (
  <Notice icon={blocking ? 'alert-circle' : 'warning'} tone={blocking ? 'danger' : 'soon'} text={message} />
);

interface NoticeProps {
  icon: IconName;
  text: string;
  tone?: 'success' | 'soon' | 'danger';
}

function Notice({ icon, text, tone = 'success' }: NoticeProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View role={tone === 'danger' ? 'alert' : undefined} style={[styles.notice, styles[tone]]}>
      <Ionicons name={icon} size={20} color={theme[tone]} />
      <Text style={styles.noticeText}>{text}</Text>
    </View>
  );
}

/** In the form's place once the shout has been sent. */
function SentPage({ isLive }: { isLive: boolean }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { navigate, replace, navigation } = useStack();
  const t = useT();

  /** Goes back to the list where it is open already. A second copy would make "Back" lead to the same page. */
  function showOwnShouts() {
    const isOpen = navigation.getState().routes.some(({ name }) => name === 'ShoutMine');
    if (isOpen) navigate('ShoutMine');
    else replace('ShoutMine');
  }

  return (
    <ScreenContainer>
      <PageBody
        centred
        footer={
          <>
            <ActionButton label={t('shoutCompose.see_your_shouts')} onPress={showOwnShouts} />
            <ActionButton plain label={t('shoutCompose.back_to_the_board')} onPress={() => navigate('Shout')} />
          </>
        }
      >
        <Ionicons
          name={isLive ? 'checkmark-circle' : 'time-outline'}
          size={64}
          color={isLive ? theme.success : theme.soon}
        />
        <Text role="heading" style={styles.title}>
          {t(isLive ? 'shoutCompose.this_is_up_now' : 'shoutCompose.on_its_way')}
        </Text>
        <Text style={styles.text}>
          {t(isLive ? 'shoutCompose.this_is_up_now_a' : 'shoutCompose.a_person_will_read_this')}
        </Text>
      </PageBody>
    </ScreenContainer>
  );
}

const useStyles = themedStyles((theme) => ({
  spinner: { marginVertical: spacing.xl },
  group: { gap: spacing.sm },
  labelRow: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between', gap: spacing.sm },
  label: { ...typography.bodyBold, lineHeight: 22, color: theme.textPrimary },
  optional: { fontWeight: '400', color: theme.textSecondary },
  counter: { ...typography.small, lineHeight: 19, fontVariant: ['tabular-nums'], color: theme.textSecondary },
  types: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  type: { gap: 6 },
  // A phone tears a word that is wider than its room.
  choice: { paddingHorizontal: 6 },
  description: { ...typography.caption, lineHeight: 18, textAlign: 'center', color: theme.textSecondary },
  segments: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  segment: { flexGrow: 1, flexBasis: 130 },
  note: { minHeight: 96 },
  notice: { flexDirection: 'row', gap: 10, padding: 14, borderWidth: 1, borderRadius: radius.md },
  noticeText: { flex: 1, ...typography.body, lineHeight: 22, color: theme.textPrimary },
  success: { borderColor: theme.border, backgroundColor: theme.surface },
  soon: { borderColor: theme.warningBorder, backgroundColor: theme.warningBg },
  danger: { borderColor: theme.dangerBorder, backgroundColor: theme.dangerBg },
  error: { ...typography.bodyBold, lineHeight: 22, color: theme.dangerText },
  title: { ...typography.h2, textAlign: 'center', color: theme.textPrimary },
  text: { ...typography.body, lineHeight: 23, textAlign: 'center', color: theme.textSecondary },
}));
