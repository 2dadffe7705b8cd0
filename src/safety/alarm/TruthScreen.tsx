import Ionicons from '@expo/vector-icons/Ionicons';
import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { InitialAvatar } from '#/ui/avatars';
import { TextLink } from '#/ui/parts/TextLink';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { HoldButton } from '../hold/HoldButton';
import { OutOfDateNotice } from '../parts/OutOfDateNotice';
import { useParams } from '../useParams';
import type { Alarm, AlarmRecipient } from './client';
import { ownAlarm } from './ownAlarm';
import { CardLink, RedPage, WaitingPage } from './RedPage';
import { headlineOf, isLive, type MemberStatus, statusOf } from './rules';
import { useOwnAlarm } from './useOwnAlarm';
import { useRaise } from './useRaise';

/** What the back end knows of the user's own alarm, and nothing more hopeful than that. */
export function TruthScreen() {
  const alarmId = useParams<'AlarmTruth'>()?.alarmId;
  useSecureScreen(true);
  return <OwnAlarm key={alarmId} alarmId={alarmId} />;
}

function OwnAlarm({ alarmId }: { alarmId?: string }) {
  const own = useOwnAlarm(alarmId);
  const { alarm, isUnconfirmed, hasFailed, isLoading, reload } = own;
  if (alarm && (isLive(alarm) || own.isDone)) return <LiveAlarm {...own} alarm={alarm} />;
  if (isUnconfirmed) return <FailedRaise {...own} />;
  if (alarm) return <EndedAlarm {...own} alarm={alarm} />;
  if (hasFailed) {
    return (
      <RedPage
        centred
        footer={
          <>
            <HomeLink />
            <CardLink />
          </>
        }
        raise={<RaiseAgain {...own} />}
      >
        <OutOfDateNotice onRed isLoading={isLoading} onRetry={reload} />
      </RedPage>
    );
  }
  return alarm === null ? <NoAlarm {...own} /> : <WaitingPage />;
}

function HomeLink({ onLeave }: { onLeave?: () => void }) {
  const { navigate } = useStack();
  const t = useT();
  const leave = () => {
    onLeave?.();
    navigate('Launcher');
  };
  return <TextLink tone="onRed" label={t('panic.back_to_home')} onPress={leave} />;
}

type Own = ReturnType<typeof useOwnAlarm>;

const NoAlarm = (own: Own) => {
  const styles = useStyles();
  const t = useT();
  return (
    <RedPage centred footer={<HomeLink />} raise={<RaiseAgain {...own} />}>
      <Text style={styles.message}>{t('alarmTruth.done_title')}</Text>
    </RedPage>
  );
};

/** The back end has not confirmed the alarm: the next thing to do is to raise it again. */
function FailedRaise({ isRaising, checkinId }: Own) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  return (
    <RedPage
      centred
      footer={
        <>
          <HomeLink onLeave={ownAlarm.forget} />
          <CardLink />
        </>
      }
      raise={<RaiseAgain isRaising={isRaising} checkinId={checkinId} />}
    >
      <Ionicons aria-hidden name={isRaising ? 'radio-outline' : 'close-circle'} size={72} color={theme.dangerInk} />
      <Text role="alert" style={styles.failure}>
        {t(isRaising ? 'countdown.hint' : 'safety.own_alarm_reached_nobody')}
      </Text>
    </RedPage>
  );
}

function RaiseAgain({ isRaising, checkinId }: Pick<Own, 'isRaising' | 'checkinId'>) {
  const { start } = useRaise(checkinId);
  const t = useT();
  return (
    <HoldButton
      label={t(isRaising ? 'countdown.hint' : 'press.hint')}
      holdingLabel={t('panic.keep_holding')}
      tone="raise"
      onHold={start}
      disabled={isRaising}
    />
  );
}

function LiveAlarm(own: Own & { alarm: Alarm }) {
  const { alarm, isUnconfirmed, isEnding, isDone, hasNotEnded, standDown } = own;
  const styles = useStyles();
  const t = useT();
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
          <HoldButton
            label={t('alarmTruth.hold_cancel')}
            holdingLabel={t('panic.keep_holding')}
            tone="safe"
            onHold={standDown}
            disabled={isEnding}
            isDone={isDone}
            ends
          />
        </>
      }
      // An earlier alarm is up, but the one that was meant to go out just now has not been confirmed.
      raise={(isUnconfirmed || isDone) && <RaiseAgain {...own} />}
    >
      <Report {...own} />
    </RedPage>
  );
}

const EndedAlarm = (own: Own & { alarm: Alarm }) => (
  <RedPage
    footer={
      <>
        <CardLink address={own.alarm.address || undefined} />
        <HomeLink />
      </>
    }
    // Whoever has ended it, the user may still be in danger.
    raise={<RaiseAgain {...own} />}
  >
    <Report {...own} />
  </RedPage>
);

/** How the alarm stands, and how far it has come with each member. */
function Report({ alarm, isUnconfirmed, hasFailed, isLoading, reload }: Own & { alarm: Alarm }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { title, notice } = headlineOf(alarm);
  const isStoodDown = alarm.state === 'stood_down';
  return (
    <>
      <View style={styles.headline}>
        <Ionicons
          aria-hidden
          name={isStoodDown ? 'shield-checkmark' : 'alert-circle'}
          size={36}
          color={isStoodDown ? theme.safe : theme.dangerInk}
        />
        <Text role="heading" aria-live="polite" style={styles.title}>
          {t(isUnconfirmed ? 'safety.own_alarm_open' : title)}
        </Text>
      </View>
      <Text style={styles.address}>{alarm.address || t('panic.no_address_given')}</Text>
      {hasFailed && <OutOfDateNotice onRed isLoading={isLoading} onRetry={reload} />}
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
    </>
  );
}

const COLORS: Record<MemberStatus['tone'], string> = {
  safe: '#c9ffd8',
  warn: '#ffe6b0',
  muted: 'rgba(255,255,255,0.85)',
};

function Member({ recipient }: { recipient: AlarmRecipient }) {
  const styles = useStyles();
  const t = useT();
  const { text, tone, icon } = statusOf(recipient);
  const color = COLORS[tone];
  return (
    <View style={styles.member}>
      <InitialAvatar name={recipient.member_name || '?'} size={40} />
      <View style={styles.words}>
        <Text style={styles.name} numberOfLines={1}>
          {recipient.member_name || t('panic.member')}
        </Text>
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
  failure: { fontSize: 32, lineHeight: 40, fontWeight: '800', textAlign: 'center', color: theme.dangerInk },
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
