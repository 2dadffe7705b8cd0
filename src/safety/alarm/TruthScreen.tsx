import Ionicons from '@expo/vector-icons/Ionicons';
import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { InitialAvatar } from '#/ui/avatars';
import { TextLink } from '#/ui/parts/TextLink';
import { Waiting } from '#/ui/parts/Waiting';
import { SaidText } from '#/ui/reader';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { HoldButton } from '../hold/HoldButton';
import { OutOfDateNotice } from '../parts/OutOfDateNotice';
import { useParams } from '../useParams';
import { useRoom } from '../useRoom';
import type { Alarm, AlarmRecipient } from './client';
import { ownAlarm } from './ownAlarm';
import { CardLink, RedPage } from './RedPage';
import { headlineOf, isLive, type MemberStatus, statusOf } from './rules';
import { useOwnAlarm } from './useOwnAlarm';
import { useRaise } from './useRaise';

/** What the back end knows of the user's own alarm, and nothing more hopeful than that. */
export function TruthScreen() {
  const alarmId = useParams<'AlarmTruth'>()?.alarmId;
  useSecureScreen(true);
  return <OwnAlarm key={alarmId} alarmId={alarmId} />;
}

type Own = ReturnType<typeof useOwnAlarm>;

/**
 * In a lower window her three stand without faces, and the way to the 999 card scrolls with them: how each has answered
 * needs the room.
 */
const CARD_HEIGHT = 640;

function OwnAlarm({ alarmId }: { alarmId?: string }) {
  const own = useOwnAlarm(alarmId);
  const { alarm, hasUnconfirmedRaise } = own;
  const isUp = !!alarm && isLive(alarm);
  // What an earlier alarm has come to says nothing of one that was meant to go out since.
  const report = isUp || !hasUnconfirmedRaise ? alarm : null;
  return (
    <RedPage
      centred={!report}
      footer={report ? <ReportFooter {...own} alarm={report} isUp={isUp} /> : <Footer {...own} />}
      raise={hasUnconfirmedRaise && <RaiseAgain {...own} />}
    >
      {report ? <Report {...own} alarm={report} /> : <NoReport {...own} />}
    </RedPage>
  );
}

/** There is no alarm, or none that is known of. */
function NoReport({ alarm, hasUnconfirmedRaise, isRaising, hasFailed, isLoading, reload }: Own) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  if (!hasUnconfirmedRaise) {
    if (hasFailed) return <OutOfDateNotice onRed isKnown={false} isLoading={isLoading} onRetry={reload} />;
    if (alarm === undefined) return <Waiting color={theme.dangerInk} />;
    return <SaidText style={styles.message}>{t('alarmTruth.done_title')}</SaidText>;
  }
  // Its end stays on one line: "no one" must not read as two things.
  const reachedNobody = t('safety.own_alarm_reached_nobody').replace(/ (?=\S+$)/, '\u00a0');
  // The back end has not confirmed the alarm: the next thing to do is to raise it again.
  return (
    <>
      <Ionicons aria-hidden name={isRaising ? 'radio-outline' : 'close-circle'} size={72} color={theme.dangerInk} />
      <SaidText style={styles.failure}>{isRaising ? t('countdown.hint') : reachedNobody}</SaidText>
    </>
  );
}

const Footer = ({ hasUnconfirmedRaise, hasFailed }: Own) => (
  <>
    <HomeLink onLeave={hasUnconfirmedRaise ? () => ownAlarm.apply({ t: 'closed' }) : undefined} />
    {(hasUnconfirmedRaise || hasFailed) && <CardLink />}
  </>
);

function HomeLink({ onLeave }: { onLeave?: () => void }) {
  const { navigate } = useStack();
  const t = useT();
  const leave = () => {
    onLeave?.();
    navigate('Launcher');
  };
  return <TextLink tone="onRed" label={t('panic.back_to_home')} onPress={leave} />;
}

function RaiseAgain({ isRaising, checkinId }: Pick<Own, 'isRaising' | 'checkinId'>) {
  const { start } = useRaise(checkinId);
  const t = useT();
  return (
    <HoldButton
      label={t(isRaising ? 'countdown.hint' : 'press.hint')}
      tone="raise"
      onHold={start}
      disabled={isRaising}
    />
  );
}

function ReportFooter({ alarm, isUp, isEnding, hasNotEnded, standDown }: Own & { alarm: Alarm; isUp: boolean }) {
  const styles = useStyles();
  const t = useT();
  const hasCard = useRoom() >= CARD_HEIGHT;
  if (!isUp) {
    return (
      <>
        {hasCard && <ReportCard alarm={alarm} />}
        <HomeLink />
      </>
    );
  }
  return (
    <>
      {hasNotEnded && <SaidText style={styles.error}>{t('alarmTruth.cancel_error')}</SaidText>}
      {hasCard && <ReportCard alarm={alarm} />}
      <HoldButton
        label={t('alarmTruth.hold_cancel')}
        tone="safe"
        onHold={standDown}
        disabled={isEnding}
        ends={t('alarmTruth.cancel_error')}
      />
    </>
  );
}

const ReportCard = ({ alarm }: { alarm: Alarm }) => <CardLink address={alarm.address || undefined} />;

/** How the alarm stands, and how far it has come with each member. */
function Report({ alarm, hasUnconfirmedRaise, hasFailed, isLoading, reload }: Own & { alarm: Alarm }) {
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
        <SaidText role="heading" maxFontSizeMultiplier={1.2} style={styles.title}>
          {t(hasUnconfirmedRaise ? 'safety.own_alarm_open' : title)}
        </SaidText>
      </View>
      <Text style={styles.address}>{alarm.address || t('panic.no_address_given')}</Text>
      {hasFailed && <OutOfDateNotice onRed isLoading={isLoading} onRetry={reload} />}
      {notice && <SaidText style={styles.notice}>{t(notice)}</SaidText>}
      {alarm.recipients.length > 0 ? (
        <View style={styles.members}>
          {alarm.recipients.map((recipient) => (
            <Member key={recipient.member_id} recipient={recipient} />
          ))}
        </View>
      ) : (
        <Text style={styles.notice}>{t('alarmTruth.none_yet')}</Text>
      )}
      {useRoom() < CARD_HEIGHT && <ReportCard alarm={alarm} />}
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
  const name = recipient.member_name || t('panic.member');
  const color = COLORS[tone];
  return (
    <View style={styles.member}>
      {useRoom() >= CARD_HEIGHT && <InitialAvatar name={recipient.member_name || '?'} size={40} />}
      <View style={styles.words}>
        <Text style={styles.name} numberOfLines={1}>
          {name}
        </Text>
        <SaidText says={`${name}: ${t(text)}`} style={[styles.status, { color }]}>
          {t(text)}
        </SaidText>
      </View>
      <Ionicons aria-hidden name={icon} size={22} color={color} />
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  headline: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  title: { ...typography.h1, flex: 1, minWidth: 0, color: theme.dangerInk },
  address: { ...typography.h3, lineHeight: 26, fontWeight: '400', color: theme.dangerInk },
  message: { ...typography.h2, textAlign: 'center', color: theme.dangerInk },
  failure: { ...typography.h1, lineHeight: 36, fontWeight: '800', textAlign: 'center', color: theme.dangerInk },
  notice: {
    ...typography.body,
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
  name: { ...typography.button, color: theme.dangerInk },
  status: { ...typography.body, lineHeight: 22 },
  error: { ...typography.bodyBold, lineHeight: 22, color: theme.dangerInk },
}));
