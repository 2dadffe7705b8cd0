import Ionicons from '@expo/vector-icons/Ionicons';
import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { useSecureScreen } from '#/navigation';
import { InitialAvatar } from '#/ui/avatars';
import { openAddress } from '#/ui/links';
import { TextLink } from '#/ui/parts/TextLink';
import { Waiting } from '#/ui/parts/Waiting';
import { SaidText, useSaid } from '#/ui/reader';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { HoldButton } from '../hold/HoldButton';
import { AnswerTile } from '../parts/AnswerTile';
import { EqualRow } from '../parts/EqualRow';
import { OutOfDateNotice } from '../parts/OutOfDateNotice';
import { useParams } from '../useParams';
import { useRoom } from '../useRoom';
import type { Alarm } from './client';
import { CardLink, RedPage } from './RedPage';
import { dialable, safeMarks } from './rules';
import { useColleaguesAlarm } from './useColleaguesAlarm';

/** A colleague needs help: who and where, and what the user can do about it. */
export function AlertScreen() {
  const { alarmId, ownerName } = useParams<'AlarmAlert'>();
  useSecureScreen(true);
  // Another alarm on the same page starts from nothing: no word of the one before may stand beside it.
  return <ColleaguesAlarm key={alarmId} alarmId={alarmId} ownerName={ownerName} />;
}

function ColleaguesAlarm({ alarmId, ownerName }: { alarmId: string; ownerName?: string }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const room = useRoom();
  const colleague = useColleaguesAlarm(alarmId);
  const { alarm, hasFailed, isLoading, reload } = colleague;
  const close = <TextLink tone="onRed" label={t('panic.close')} onPress={colleague.close} />;
  // Where a face has no room, a large sign has none either.
  const hasSign = !alarm && room >= FACE_HEIGHT;
  const unsure = hasFailed && <OutOfDateNotice onRed isKnown={!hasSign} isLoading={isLoading} onRetry={reload} />;
  const name = (alarm?.owner_name ?? ownerName)?.trim();
  const plea = name ? t('safety.alarm_title_named', { name }) : t('safety.alarm_title');
  useSaid(alarm ? alarm.state !== 'stood_down' && plea : alarm === undefined && hasFailed && plea);

  if (!alarm && unsure) {
    return (
      <RedPage
        footer={
          <>
            {close}
            <CardLink address="" />
          </>
        }
      >
        <Person name={ownerName} needsHelp />
        {unsure}
      </RedPage>
    );
  }
  if (alarm === undefined) {
    return (
      <RedPage>
        <Person name={ownerName} needsHelp={false} />
        <Waiting color={theme.dangerInk} />
      </RedPage>
    );
  }
  if (alarm === null) {
    return (
      <RedPage centred footer={close}>
        <SaidText style={styles.message}>{t('alarmAlert.gone')}</SaidText>
      </RedPage>
    );
  }
  const isStoodDown = alarm.state === 'stood_down';
  const answers = !isStoodDown && <Answers {...colleague} alarm={alarm} />;
  const isLow = room < ADDRESS_HEIGHT;
  const footer = (
    <>
      {!isLow && answers}
      {isStoodDown ? close : <HoldSafe {...colleague} />}
    </>
  );
  return (
    <RedPage footer={footer}>
      <Owner alarm={alarm} />
      {unsure}
      {isStoodDown ? (
        <SaidText style={styles.message}>{t('alarmAlert.said_safe')}</SaidText>
      ) : (
        <SafeMarks marks={safeMarks(alarm)} />
      )}
      {isLow && answers}
    </RedPage>
  );
}

// Where she is has to be read without scrolling.
/** In a lower window the face is smaller. */
const FULL_HEIGHT = 720;
/** In a lower one there is none. */
const FACE_HEIGHT = 620;
/** In one that is lower still, the answers follow the address and scroll with it. */
const ADDRESS_HEIGHT = 540;

function Person({ name, needsHelp }: { name?: string | null; needsHelp: boolean }) {
  const styles = useStyles();
  const room = useRoom();
  const { theme } = useTheme();
  const t = useT();
  return (
    <View style={styles.owner}>
      {room >= FACE_HEIGHT && <InitialAvatar name={name?.trim() || 'H'} size={room < FULL_HEIGHT ? 44 : 84} />}
      <Text role="heading" style={styles.name} numberOfLines={2}>
        {name?.trim() || t('panic.someone')}
      </Text>
      {needsHelp && (
        <View style={styles.plea}>
          <Ionicons aria-hidden name="warning" size={20} color={theme.dangerInk} />
          <Text style={styles.pleaText}>{t('alarmAlert.needs_help')}</Text>
        </View>
      )}
    </View>
  );
}

function Owner({ alarm }: { alarm: Alarm }) {
  const styles = useStyles();
  const t = useT();
  return (
    <>
      <Person name={alarm.owner_name} needsHelp={alarm.state !== 'stood_down'} />
      <View style={styles.place}>
        <Text style={styles.address} selectable>
          {alarm.address || t('panic.no_address_given')}
        </Text>
        {!!alarm.client_label && <Text style={styles.client}>{alarm.client_label}</Text>}
      </View>
    </>
  );
}

/** Two members have to mark the owner safe before the alarm ends without her. */
function SafeMarks({ marks }: { marks: number }) {
  const styles = useStyles();
  const t = useT();
  if (marks === 0) return null;
  return (
    <SaidText style={styles.marks}>
      {marks === 1 ? t('alarmAlert.cleared_one') : t('alarmAlert.cleared_other', { markedSafe: marks })}
      {t('alarmAlert.cleared_two_needed')}
    </SaidText>
  );
}

type Colleague = ReturnType<typeof useColleaguesAlarm>;

function Answers({ alarm, ownAnswer, tell }: Pick<Colleague, 'ownAnswer' | 'tell'> & { alarm: Alarm }) {
  const t = useT();
  const number = dialable(alarm.call_number);
  const { address } = alarm;

  const call = () => {
    void tell('calling');
    openAddress(`tel:${number}`);
  };
  return (
    <>
      <EqualRow>
        <AnswerTile
          icon="call"
          label={t('panic.call')}
          onPress={number ? call : undefined}
          whyNot={t('caveoCheck.b6_title')}
          isChosen={ownAnswer === 'calling'}
        />
        <AnswerTile
          icon="navigate"
          label={t('panic.directions')}
          onPress={address ? () => openAddress(`geo:0,0?q=${encodeURIComponent(address)}`) : undefined}
        />
        <AnswerTile
          icon="walk"
          label={t('panic.im_going')}
          onPress={() => tell('going')}
          isChosen={ownAnswer === 'going'}
        />
      </EqualRow>
      <CardLink address={alarm.address ?? ''} />
    </>
  );
}

function HoldSafe({ error, isMarkingSafe, markSafe }: Pick<Colleague, 'error' | 'isMarkingSafe' | 'markSafe'>) {
  const styles = useStyles();
  const t = useT();
  return (
    <>
      {error && <SaidText style={styles.error}>{t(error)}</SaidText>}
      <HoldButton
        label={t('alarmAlert.hold_safe')}
        tone="safe"
        onHold={markSafe}
        disabled={isMarkingSafe}
        ends={t('alarmAlert.safe_error')}
      />
    </>
  );
}

const useStyles = themedStyles((theme) => ({
  message: { ...typography.h2, textAlign: 'center', color: theme.dangerInk },
  owner: { alignItems: 'center', gap: spacing.sm, paddingTop: spacing.md },
  name: { ...typography.h1, maxWidth: '100%', textAlign: 'center', color: theme.dangerInk },
  plea: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  pleaText: { flexShrink: 1, ...typography.h3, color: theme.dangerInk },
  place: { gap: spacing.xs, padding: spacing.md, borderRadius: radius.md, backgroundColor: 'rgba(0,0,0,0.32)' },
  address: { ...typography.h3, lineHeight: 26, color: theme.dangerInk },
  client: { ...typography.body, lineHeight: 22, color: theme.dangerInk },
  error: { ...typography.bodyBold, lineHeight: 22, color: theme.dangerInk },
  marks: { ...typography.body, lineHeight: 22, color: theme.dangerInk },
}));
