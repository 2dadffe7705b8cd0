import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { isSessionOver } from '#/api/client';
import { createAttempts } from '#/api/outcome';
import { onSessionLeft } from '#/api/sessionLeft';
import { inBackground } from '#/base/inBackground';
import type { TextKey } from '#/i18n';
import { startCounting } from '#/platform/elapsed';
import { useLoaded } from '#/ui/loading';
import { useLeave } from '../useLeave';
import { useLiveUpdates, useRepeatedLoad } from '../useLiveUpdates';
import { useWayOut } from '../useWayOut';
import { type Alarm, type AlarmAnswer, ackAlarm, readAlarm, respondAlarm, seenAlarm } from './client';
import { noteSeen } from './colleaguesInDanger';

const LOOK_AGAIN_MS = 20_000;
/** The push of an alarm may be quicker than the back end's reads. For so long, one that is not found may still come. */
const MAY_COME_MS = 10_000;
const LOOK_FOR_IT_MS = 2000;

/** What was last read of each alarm: after the lock its address is still there where there is no connection. */
const known = new Map<string, Alarm>();
onSessionLeft(() => known.clear());

/**
 * Reads an alarm as one of those it went to. Its owner is told once that it has arrived and was seen. Undefined while it
 * may still come.
 */
function createReader(id: string) {
  let isSeen = false;
  let isSettled = known.has(id);
  const age = startCounting();
  return async (token: string) => {
    const alarm = await readAlarm(token, id);
    if (!alarm && !isSettled && age() < MAY_COME_MS) return undefined;
    isSettled = true;
    if (!isSessionOver(token)) {
      if (alarm) known.set(id, alarm);
      else known.delete(id);
      noteSeen(id, alarm);
    }
    if (alarm && !isSeen) {
      isSeen = true;
      inBackground(ackAlarm(token, id));
      seenAlarm(token, id).catch(() => {
        isSeen = false;
      });
    }
    return alarm;
  };
}

/** A colleague's alarm, kept up to date while its page is in front, and the ways to answer it. */
export function useColleaguesAlarm(alarmId: string) {
  const { token, user } = useAuth();
  const { finish, close } = useLeave();
  const [read] = useState(() => createReader(alarmId));
  const [before] = useState(() => known.get(alarmId));
  const { value, hasFailed, isLoading, reload } = useLoaded(read);
  const alarm = value === undefined ? before : value;
  const [error, setError] = useState<TextKey>();
  const [isMarkingSafe, setMarkingSafe] = useState(false);
  const [attempt] = useState(createAttempts);
  const [sent, setSent] = useState<AlarmAnswer | null>(null);
  const sending = useRef(new Set<AlarmAnswer>());
  const latest = useRef<AlarmAnswer | null>(null);
  useLiveUpdates(reload, ({ type, alarm_id }) => /^alarm/.test(type ?? '') && alarm_id === alarmId);
  const isAwaited = alarm === undefined && !hasFailed;
  // A push may get lost, and a member who is on her way has to learn that the owner is safe.
  const mayChange = isAwaited || (!!alarm && alarm.state !== 'stood_down');
  useRepeatedLoad(() => !isLoading && reload(), isAwaited ? LOOK_FOR_IT_MS : LOOK_AGAIN_MS, mayChange);

  // The user has read that it is over. After another alarm, which opens above, she need not read it once more.
  const isOver = value === null || value?.state === 'stood_down';
  const isFocused = useIsFocused();
  const [hasReadEnd, setReadEnd] = useState(false);
  useEffect(() => {
    if (isOver && isFocused) return () => setReadEnd(true);
  }, [isOver, isFocused]);
  useWayOut(isOver && hasReadEnd, close);

  const ownAnswer = sent ?? alarm?.recipients.find(({ member_id }) => member_id === user?.id)?.response;

  /** Whether the answer has reached the back end. The alarm may have changed meanwhile, or be over. */
  const send = async (answer: AlarmAnswer) => {
    if (!token || !user) return false;
    const { end } = await attempt(respondAlarm(token, alarmId, user.id, answer), answer);
    void reload();
    return end === 'done';
  };

  /** Tells the owner what the member does. No answer goes out a second time while it is still out. */
  const tell = async (answer: 'calling' | 'going') => {
    if (!token || sending.current.has(answer)) return;
    sending.current.add(answer);
    latest.current = answer;
    setError(undefined);
    const hasArrived = await send(answer);
    sending.current.delete(answer);
    // Another answer has been sent meanwhile: the page shows what came of that one.
    if (latest.current !== answer) return;
    if (hasArrived) setSent(answer);
    else setError('alarmAlert.status_error');
  };

  const markSafe = async () => {
    setMarkingSafe(true);
    setError(undefined);
    if (await send('safe')) finish();
    else setError('alarmAlert.safe_error');
    setMarkingSafe(false);
  };

  return {
    alarm,
    hasFailed,
    isLoading,
    reload,
    ownAnswer,
    error,
    tell,
    isMarkingSafe,
    markSafe,
    close,
  };
}
