import { useEffect, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { useLeave } from '../useLeave';
import { useLiveUpdates } from '../useLiveUpdates';
import { useReading } from '../useReading';
import { standDownAlarm } from './client';
import { readAlarm } from './readAlarm';
import { isLive } from './rules';

/**
 * The user's own alarm, kept up to date while its page is in front, and the way to end it. Without an id that is her
 * current one; once it has been seen live it is followed to its end, when it is current no more.
 */
export function useOwnAlarm(alarmId?: string) {
  const { token } = useAuth();
  const { leaveForHome } = useLeave();
  const [followedId, setFollowedId] = useState(alarmId);
  const { value: alarm, hasFailed, isLoading, reload } = useReading(readAlarm, followedId);
  const [isEnding, setEnding] = useState(false);
  const [hasNotEnded, setNotEnded] = useState(false);
  useLiveUpdates(reload, ({ type }) => type === 'alarm_update');

  const liveId = alarm && isLive(alarm) ? alarm.id : null;
  useEffect(() => {
    if (liveId) setFollowedId(liveId);
  }, [liveId]);

  const standDown = async () => {
    if (!token || !alarm) return;
    setEnding(true);
    setNotEnded(false);
    // A lost answer says nothing; the alarm itself does.
    const lookAgain = () => readAlarm(token, alarm.id).then((now) => !now || !isLive(now));
    const hasEnded = await standDownAlarm(token, alarm.id)
      .then(() => true, lookAgain)
      .catch(() => false);
    if (hasEnded) leaveForHome();
    else setNotEnded(true);
    setEnding(false);
  };

  return {
    alarm,
    isFollowed: followedId !== undefined,
    hasFailed,
    isLoading,
    reload,
    isEnding,
    hasNotEnded,
    standDown,
  };
}
