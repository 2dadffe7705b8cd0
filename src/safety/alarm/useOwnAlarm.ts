import { useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { useStack } from '#/app';
import type { PushData } from '#/platform/push.types';
import { useLiveUpdates } from '../useLiveUpdates';
import { useReading } from '../useReading';
import { standDownAlarm } from './client';
import { readAlarm } from './readAlarm';
import { isLive } from './rules';

const isUpdate = ({ type }: PushData) => type === 'alarm_update';

/** The user's own alarm, kept up to date while its page is in front, and the way to end it. */
export function useOwnAlarm(alarmId?: string) {
  const { token } = useAuth();
  const { navigate } = useStack();
  const { value: alarm, hasFailed, isLoading, reload } = useReading(readAlarm, alarmId);
  const [isEnding, setEnding] = useState(false);
  const [hasNotEnded, setNotEnded] = useState(false);
  useLiveUpdates(reload, isUpdate);

  const standDown = async () => {
    if (!token || !alarm) return;
    setEnding(true);
    setNotEnded(false);
    // A lost answer says nothing; the alarm itself does.
    const hasEnded = () => readAlarm(token, alarm.id).then((now) => !now || !isLive(now));
    if (
      await standDownAlarm(token, alarm.id)
        .then(() => true, hasEnded)
        .catch(() => false)
    ) {
      return navigate('Launcher');
    }
    setNotEnded(true);
    setEnding(false);
  };

  return { alarm, hasFailed, isLoading, reload, isEnding, hasNotEnded, standDown };
}
