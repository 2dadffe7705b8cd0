import { useRoute } from '@react-navigation/native';
import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { emergencyCard, openOutcome } from '#/navigation';
import { useChange, useLoaded } from '#/ui/loading';
import { useLeave } from '../useLeave';
import { useLiveUpdates, useRepeatedLoad } from '../useLiveUpdates';
import { standDownAlarm } from './client';
import { ownAlarm, readOwnAlarm } from './ownAlarm';
import { isLive } from './rules';

const LOOK_AGAIN_MS = 10_000;

/** Reads one alarm or, without an id, the current one; once seen live, that one is followed to its end. */
function createReader(alarmId?: string) {
  let id = alarmId;
  return async (token: string) => {
    const alarm = await readOwnAlarm(token, id);
    if (alarm && isLive(alarm)) id = alarm.id;
    return alarm;
  };
}

/** The user's own alarm, kept up to date while its page is in front, and the way to end it. */
export function useOwnAlarm(alarmId?: string) {
  const { token } = useAuth();
  const { key } = useRoute();
  const { finish } = useLeave();
  const { live, unconfirmedRaise, raises } = useSyncExternalStore(ownAlarm.subscribe, ownAlarm.get);
  const [read] = useState(() => createReader(alarmId));
  const { value, hasFailed, isLoading, reload, clear } = useLoaded(read);
  const { isBusy: isEnding, make } = useChange();
  const isShown = live && (!alarmId || live.id === alarmId);
  // A live alarm counts until the next raise begins; what this page has read of it may be older.
  const ended = value && isLive(value) ? undefined : value;
  const alarm = isShown ? live : ended;
  const [hasNotEnded, setNotEnded] = useState(false);

  // When the session ends, the alarm can neither be followed nor ended: the 999 card takes the page's place.
  const hasSession = token !== null;
  const address = alarm?.address;
  useEffect(() => {
    if (!hasSession) void openOutcome({ ...emergencyCard, params: address ? { address } : undefined }, key);
  }, [hasSession]);

  const isRaising = raises > 0;
  const look = useEffectEvent(reload);
  useEffect(() => {
    if (!isRaising) return;
    // That an earlier reading has failed must not stand beside the new alarm.
    clear();
    return () => void look();
  }, [isRaising, clear]);

  useLiveUpdates(reload, ({ type }) => type === 'alarm_update');
  // A colleague may still answer one that has ended without an answer.
  const mayChange =
    unconfirmedRaise !== null || alarm === undefined || (alarm !== null && alarm.state !== 'stood_down');
  useRepeatedLoad(() => !isLoading && reload(), LOOK_AGAIN_MS, mayChange);

  const standDown = async () => {
    if (!token || !alarm) return;
    setNotEnded(false);
    const until = ownAlarm.untilNextRaise();
    const outcome = await make(standDownAlarm(token, alarm.id, until), alarm.id);
    if (until.aborted) return;
    if (outcome?.end === 'done') {
      ownAlarm.apply({ t: 'closed', alarm });
      finish();
    } else if (outcome) {
      setNotEnded(true);
    }
  };

  return {
    alarm,
    /** An alarm was meant to go out, and the back end has named none that was raised since. */
    hasUnconfirmedRaise: unconfirmedRaise !== null,
    isRaising,
    checkinId: unconfirmedRaise?.checkinId,
    hasFailed,
    isLoading,
    reload,
    isEnding,
    hasNotEnded,
    standDown,
  };
}
