import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { onSessionLeft } from '#/api/signOut';
import { inBackground } from '#/base/inBackground';
import { isAppActive, onAppActive } from '#/platform/appState';
import { startCounting } from '#/platform/elapsed';
import { push } from '#/platform/push';
import { createLoaded } from '#/ui/loading';
import { isLongAgo, ownAlarm, type UnconfirmedRaise } from '../alarm/ownAlarm';
import { askToBeReached } from './askToBeReached';
import { isAlarm, readSafety, type SafetyCardState } from './readSafety';

const REFRESH_MS = 20_000;
/** After so long out of sight nothing counts but an alarm: a colleague may have raised one since. */
const LASTS_MS = 60_000;

const unknown: SafetyCardState = { kind: 'unknown' };
const idle: SafetyCardState = { kind: 'idle' };
const failedRaise: SafetyCardState = { kind: 'ownAlarm', alarmState: 'open', reachedNobody: true };

/** Each answer is another record, so that the time is looked at anew. */
const outweighs = (known: SafetyCardState, failed: UnconfirmedRaise) => known.kind === 'alarm' && isLongAgo(failed);

const loaded = createLoaded<SafetyCardState>();
onSessionLeft(loaded.clear);
let outOfSight = () => 0;

function forgetUnlessAlarm() {
  if (!isAlarm(loaded.get().value ?? idle)) loaded.clear();
}

/** What was last answered, but for an alarm that the user has ended since. */
function readValue(): SafetyCardState | undefined {
  const { value } = loaded.get();
  return value?.kind === 'ownAlarm' && value.alarmId && value.alarmId === ownAlarm.get().endedId ? undefined : value;
}

/** Keeps the most urgent safety fact fresh for as long as the user can see it. */
export function useSafety() {
  const { token } = useAuth();
  const { unconfirmed, raises, live } = useSyncExternalStore(ownAlarm.subscribe, ownAlarm.get);
  const value = useSyncExternalStore(loaded.subscribe, readValue);
  // On a slow line. It never takes the place of a whole answer, but for an alarm.
  const [early, setEarly] = useState<SafetyCardState>();
  const known = early && (!value || isAlarm(early)) ? early : (value ?? unknown);
  const failed = token && raises === 0 && !live ? unconfirmed : null;
  const shown = failed && !outweighs(known, failed) ? failedRaise : known;
  const isFocused = useIsFocused();
  const [isActive, setActive] = useState(isAppActive);

  const refresh = () => {
    if (!token) return loaded.put(idle);
    const showEarly = (soFar: SafetyCardState) => {
      if (loaded.get().isLoading) setEarly(soFar);
    };
    void loaded.load(() => readSafety(token, readValue() ?? unknown, showEarly)).then(() => setEarly(undefined));
  };
  const keepFresh = useEffectEvent(refresh);

  useEffect(() => onAppActive(setActive), []);

  // The lock takes the launcher away. An alarm is still known after it, without a connection, too; minutes would be old.
  useEffect(() => forgetUnlessAlarm, []);

  const isSeen = isFocused && isActive;
  useEffect(() => {
    if (!isSeen) return;
    if (outOfSight() > LASTS_MS) forgetUnlessAlarm();
    keepFresh();
    const timer = setInterval(() => {
      // On a bad line an answer may take longer than this; asking again would only add to the load.
      if (!loaded.get().isLoading) keepFresh();
    }, REFRESH_MS);
    const stop = push.onReceived(({ type }) => {
      if (type === 'alarm_update') keepFresh();
    });
    return () => {
      outOfSight = startCounting();
      clearInterval(timer);
      stop();
    };
  }, [isSeen]);

  const isCalm = isSeen && (shown.kind === 'idle' || shown.kind === 'running');
  const askOnce = useEffectEvent((isOver: () => boolean) => {
    if (token) inBackground(askToBeReached(token, isOver));
  });
  useEffect(() => {
    if (!isCalm) return;
    let isOver = false;
    askOnce(() => isOver);
    return () => {
      isOver = true;
    };
  }, [isCalm]);

  return { shown, isSeen, refresh };
}
