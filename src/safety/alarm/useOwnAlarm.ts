import { useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { useLoaded } from '#/ui/loading';
import { useLeave } from '../useLeave';
import { useLiveUpdates } from '../useLiveUpdates';
import { standDownAlarm } from './client';
import { readAlarm } from './readAlarm';
import { isLive } from './rules';

/** Reads the user's current alarm, or the one that is named; once it was live, it is followed to its end. */
function createReader(alarmId?: string) {
  let followedId = alarmId;
  return async (token: string) => {
    const alarm = await readAlarm(token, followedId ?? '');
    if (alarm && isLive(alarm)) followedId = alarm.id;
    return { alarm, isFollowed: followedId !== undefined };
  };
}

/**
 * The user's own alarm, kept up to date while its page is in front, and the way to end it. Without an id that is her
 * current one; once it has been seen live it is followed to its end, when it is current no more.
 */
export function useOwnAlarm(alarmId?: string) {
  const { token } = useAuth();
  const { leaveForHome } = useLeave();
  const [read] = useState(() => createReader(alarmId));
  const { value, hasFailed, isLoading, reload } = useLoaded(read);
  const alarm = value?.alarm;
  const [isEnding, setEnding] = useState(false);
  const [hasNotEnded, setNotEnded] = useState(false);
  useLiveUpdates(reload, ({ type }) => type === 'alarm_update');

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
    isFollowed: value?.isFollowed ?? alarmId !== undefined,
    hasFailed,
    isLoading,
    reload,
    isEnding,
    hasNotEnded,
    standDown,
  };
}
