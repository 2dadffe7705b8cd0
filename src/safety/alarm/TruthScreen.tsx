import Ionicons from '@expo/vector-icons/Ionicons';
import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { type RootParamList, useSecureScreen, useStack } from '#/navigation';
import { InitialAvatar } from '#/ui/avatars';
import type { IconName } from '#/ui/frame';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { HoldButton } from '../hold/HoldButton';
import { OutOfDateNotice } from '../parts/OutOfDateNotice';
import { useParams } from '../useParams';
import type { Alarm, AlarmRecipient } from './client';
import { CardLink, RedLink, RedPage, RedSpinner, WaitingPage } from './RedPage';
import { headlineOf, isLive, type MemberStatus, statusOf } from './rules';
import { useOwnAlarm } from './useOwnAlarm';
import { useRaise } from './useRaise';

/** What the back end knows of the user's own alarm, and nothing more hopeful than that. */
export function TruthScreen() {
  const params = useParams<'AlarmTruth'>();
  useSecureScreen(true);
  return <OwnAlarm key={params?.alarmId} {...params} />;
}

function OwnAlarm({ alarmId, raiseFailed, sessionId }: NonNullable<RootParamList['AlarmTruth']>) {
  const own = useOwnAlarm(alarmId);
  const { hasFailed, isLoading, reload } = own;
  const hasNotGoneOut = raiseFailed && !own.isFollowed;
  // One that ended unanswered before is no trace of the one that was meant to go out just now.
  const alarm = hasNotGoneOut && own.alarm && !isLive(own.alarm) ? null : own.alarm;
  const unsure = hasFailed && <OutOfDateNotice onRed isLoading={isLoading} onRetry={reload} />;

  if (alarm) return <KnownAlarm {...own} alarm={alarm} unsure={unsure} />;
  if (hasNotGoneOut) return <FailedRaise isKnown={alarm === null} unsure={unsure} sessionId={sessionId} />;
  if (unsure) {
    return (
      <RedPage
        centred
        footer={
          <>
            <CardLink />
            <HomeLink />
          </>
        }
      >
        {unsure}
      </RedPage>
    );
  }
  return alarm === null ? <NoAlarm /> : <WaitingPage />;
}

function HomeLink() {
  const { navigate } = useStack();
  const t = useT();
  return <RedLink label={t('panic.back_to_home')} onPress={() => navigate('Launcher')} />;
}

function NoAlarm() {
  const styles = useStyles();
  const t = useT();
  return (
    <RedPage centred footer={<HomeLink />}>
      <Text style={styles.message}>{t('alarmTruth.done_title')}</Text>
    </RedPage>
  );
}

interface FailedRaiseProps {
  /** The back end has confirmed that it has no alarm. */
  isKnown: boolean;
  unsure: React.ReactNode;
  sessionId?: string;
}

/** Nobody has confirmed the alarm that was meant to go out. Whatever the line is like, another one can be raised here. */
function FailedRaise({ isKnown, unsure, sessionId }: FailedRaiseProps) {
  const { isRaising, start } = useRaise(sessionId);
  const t = useT();
  return (
    <RedPage
      centred
      footer={
        <>
          <CardLink />
          <HoldButton
            label={t('press.hint')}
            holdingLabel={t('panic.keep_holding')}
            tone="onDanger"
            onHold={start}
            disabled={isRaising}
          />
          <HomeLink />
        </>
      }
    >
      {isRaising ? (
        <Message text={t('countdown.hint')} />
      ) : (
        unsure || (isKnown ? <Message text={t('safety.own_alarm_reached_nobody')} /> : <RedSpinner />)
      )}
    </RedPage>
  );
}

function Message({ text }: { text: string }) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <>
      <Ionicons aria-hidden name="alert-circle" size={56} color={theme.dangerInk} />
      <Text role="alert" style={styles.message}>
        {text}
      </Text>
    </>
  );
}

interface KnownAlarmProps extends Pick<ReturnType<typeof useOwnAlarm>, 'isEnding' | 'hasNotEnded' | 'standDown'> {
  alarm: Alarm;
  unsure: React.ReactNode;
}

function KnownAlarm({ alarm, unsure, isEnding, hasNotEnded, standDown }: KnownAlarmProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { title, notice } = headlineOf(alarm);
  const isStoodDown = alarm.state === 'stood_down';

  return (
    <RedPage
      footer={
        <>
          {hasNotEnded && (
            <Text role="alert" style={styles.error}>
              {t('alarmTruth.cancel_error')}
            </Text>
          )}
          <CardLink address={alarm.address || undefined} />
          {isLive(alarm) ? (
            <HoldButton
              label={t('alarmTruth.hold_cancel')}
              holdingLabel={t('panic.keep_holding')}
              tone="safe"
              onHold={standDown}
              disabled={isEnding}
            />
          ) : (
            <HomeLink />
          )}
        </>
      }
    >
      <View style={styles.headline}>
        <Ionicons
          aria-hidden
          name={isStoodDown ? 'shield-checkmark' : 'alert-circle'}
          size={36}
          color={isStoodDown ? theme.safe : theme.dangerInk}
        />
        <Text role="heading" aria-live="polite" style={styles.title}>
          {t(title)}
        </Text>
      </View>
      <Text style={styles.address}>{alarm.address || t('panic.no_address_given')}</Text>
      {unsure}
      {notice && <Text style={styles.notice}>{t(notice)}</Text>}
      {alarm.recipients.length > 0 ? (
        <View style={styles.members}>
          {alarm.recipients.map((recipient) => (
            <Member key={recipient.member_id} recipient={recipient} />
          ))}
        </View>
      ) : (
        <Text style={styles.notice}>{t('alarmTruth.none_yet')}</Text>
      )}
    </RedPage>
  );
}

const LOOKS: Record<MemberStatus['tone'], { icon: IconName; color: string }> = {
  safe: { icon: 'checkmark-circle', color: '#c9ffd8' },
  warn: { icon: 'phone-portrait-outline', color: '#ffe6b0' },
  muted: { icon: 'time-outline', color: 'rgba(255,255,255,0.85)' },
};

function Member({ recipient }: { recipient: AlarmRecipient }) {
  const styles = useStyles();
  const t = useT();
  const { text, tone } = statusOf(recipient);
  const { icon, color } = LOOKS[tone];
  return (
    <View style={styles.member}>
      <InitialAvatar name={recipient.member_name || '?'} size={40} />
      <View style={styles.words}>
        <Text style={styles.name}>{recipient.member_name || t('panic.member')}</Text>
        <Text aria-live="polite" style={[styles.status, { color }]}>
          {t(text)}
        </Text>
      </View>
      <Ionicons aria-hidden name={icon} size={22} color={color} />
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  headline: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  title: { ...typography.h1, flex: 1, minWidth: 0, color: theme.dangerInk },
  address: { fontSize: 17, lineHeight: 24, color: theme.dangerInk },
  message: { ...typography.h2, textAlign: 'center', color: theme.dangerInk },
  notice: {
    fontSize: 15,
    lineHeight: 22,
    padding: spacing.md,
    borderRadius: radius.md,
    overflow: 'hidden',
    color: theme.dangerInk,
    backgroundColor: 'rgba(0,0,0,0.32)',
  },
  members: { paddingVertical: spacing.xs, borderRadius: radius.md, backgroundColor: 'rgba(0,0,0,0.2)' },
  member: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 10, paddingHorizontal: spacing.md },
  words: { flex: 1, gap: 2 },
  name: { fontSize: 16, fontWeight: '600', color: theme.dangerInk },
  status: { fontSize: 14, lineHeight: 20 },
  error: { fontSize: 15, lineHeight: 21, fontWeight: '600', color: theme.dangerInk },
}));
