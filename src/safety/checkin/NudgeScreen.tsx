import { useFocusEffect } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { Text, View } from 'react-native';
import { hideNudgeNotification } from '#/api/checkinNotification';
import { type TextKey, useT } from '#/i18n';
import { useSecureScreen } from '#/navigation';
import { BalancedText } from '#/platform/balancedText';
import { InitialAvatar } from '#/ui/avatars';
import { ScreenContainer, useCrampedWindow } from '#/ui/frame';
import { useLoaded } from '#/ui/loading';
import { PageBody } from '#/ui/parts/PageBody';
import { Waiting } from '#/ui/parts/Waiting';
import { SaidText } from '#/ui/reader';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { type CircleMember, getCircle } from '../circle/client';
import { BarBand } from '../parts/BarBand';
import { OutOfDateNotice } from '../parts/OutOfDateNotice';
import { useLeave } from '../useLeave';
import { useLiveUpdates } from '../useLiveUpdates';
import { useRoom } from '../useRoom';
import { useWayOut } from '../useWayOut';
import { CheckinRing } from './CheckinRing';
import type { CheckinSession } from './client';
import { lastCheckin } from './lastCheckin';
import { LOWEST_WINDOW, StillSafe } from './StillSafe';
import { useCheckin } from './useCheckin';
import { useExpiry } from './useExpiry';

/**
 * The check-in is nearly due: say so, show who would be alerted, and offer both ways to stop that. When the time runs out
 * meanwhile, the page stays: the user may be holding "I'm safe", which still counts for a few minutes.
 */
export function NudgeScreen() {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { close } = useLeave();
  const circle = useLoaded(getCircle);
  const own = useCheckin();
  const { checkin, hasFailed } = own;
  const isLowest = useRoom() < LOWEST_WINDOW;
  useSecureScreen(true);
  useFocusEffect(hideNudgeNotification);

  const reload = () => void Promise.all([own.reload(), circle.reload()]);
  useLiveUpdates(reload, ({ type }) => type === 'nudge' || type === 'alarm_update');
  useExpiry(checkin, own.reload);

  const isExpired = checkin?.state === 'expired';
  const [hasRun, setHasRun] = useState(false);
  useEffect(() => {
    if (checkin?.state === 'running') setHasRun(true);
  }, [checkin]);
  const isOver = !hasFailed && (checkin === null || (isExpired && !hasRun));
  useWayOut(isOver && own.isRead, close);

  if (!own.isHeld && (isOver || (!checkin && !hasFailed))) {
    return (
      <ScreenContainer>
        <Waiting color={theme.warn} />
      </ScreenContainer>
    );
  }
  const ring = checkin && <CheckinRing checkin={checkin} />;
  return (
    <ScreenContainer>
      <PageBody
        centred
        footer={
          <StillSafe
            {...own}
            errors={{ addTime: 'nudge.add_time_error', safe: 'nudge.safe_error' }}
            hint="panic.hold_two_seconds"
          />
        }
      >
        <SaidText role="heading" style={styles.title}>
          {t(titleOf(checkin))}
        </SaidText>
        {isLowest && ring}
        <SaidText style={styles.subtitle}>{t(isExpired ? 'armed.grace_note' : 'nudge.subtitle')}</SaidText>
        {(hasFailed || circle.hasFailed) && own.failed !== 'safe' && (
          <OutOfDateNotice isKnown={!!checkin} isLoading={own.isLoading || circle.isLoading} onRetry={reload} />
        )}
        {!isLowest && ring}
        {circle.value && <WhoIsAlerted members={circle.value} isLowest={isLowest} />}
      </PageBody>
      <BarBand />
    </ScreenContainer>
  );
}

/** No nudge comes earlier than this before the end, and the least time that can be added is longer. */
const NEAR_MS = 10 * 60_000;

/** The page stays when time is added, and then the end is no longer near. */
function titleOf(checkin: CheckinSession | null | undefined): TextKey {
  if (!checkin) return 'nudge.title';
  // Her three have been alarmed.
  if (checkin.state === 'expired') return 'safety.own_alarm_open';
  const left = Date.parse(checkin.due_at) - Date.parse(lastCheckin.get()?.now ?? checkin.now);
  // Whether the alarm has gone out is not known yet.
  if (left <= 0) return 'armed.title_expired';
  return left < NEAR_MS ? 'nudge.title' : 'armed.title_running';
}

function WhoIsAlerted({ members, isLowest }: { members: CircleMember[]; isLowest: boolean }) {
  const styles = useStyles();
  const t = useT();
  const accepted = members.filter(({ state }) => state === 'accepted');
  const reachable = accepted.filter((member) => member.reachable).length;
  const isCramped = useCrampedWindow();
  // That nobody would hear the alarm has to be read without scrolling. In half of a phone's screen the buttons have to show.
  const hasNoRoom = isLowest || (isCramped && reachable === 0);
  return (
    <View style={styles.alerted}>
      {accepted.length === 0 && <Text style={styles.reach}>{t('nudge.no_three')}</Text>}
      {accepted.length > 0 && !hasNoRoom && (
        <View style={styles.faces}>
          {accepted.slice(0, 3).map(({ id, member_name }) => (
            <View key={id} style={styles.face}>
              <InitialAvatar name={member_name || '?'} size={40} />
              <Text style={styles.name} numberOfLines={1}>
                {member_name || t('panic.member')}
              </Text>
            </View>
          ))}
        </View>
      )}
      {reachable === 0 ? (
        <Text style={[styles.reach, styles.warning]}>{t('nudge.reach_warn')}</Text>
      ) : (
        <BalancedText style={styles.reach}>
          {reachable === 1 ? t('nudge.reach_one') : t('nudge.reach_other', { reachableNow: reachable })}
        </BalancedText>
      )}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  title: { ...typography.h1, textAlign: 'center', color: theme.textPrimary },
  subtitle: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  alerted: { alignSelf: 'stretch', gap: spacing.sm },
  faces: { flexDirection: 'row', justifyContent: 'center', gap: spacing.md },
  face: { width: 80, alignItems: 'center', gap: spacing.xs },
  name: { ...typography.small, color: theme.textSecondary },
  reach: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  warning: { fontWeight: '600', color: theme.dangerText },
}));
