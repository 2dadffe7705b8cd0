import { useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { useLoaded } from '#/ui/loading';
import { getCircle, getDrillDone } from '../circle/client';
import { useLeave } from '../useLeave';
import { start } from './actions';
import { customMinutes } from './rules';

/** What stands between the user and a check-in; "checking" until the circle has been read. */
type Gate = 'drill' | 'circleUnknown' | 'nobodyReachable' | 'checking' | 'open';

/** The form of a new check-in, and whether it can be started. */
export function useStart() {
  const { token } = useAuth();
  const { giveWayTo } = useLeave();
  const drill = useLoaded(getDrillDone);
  const circle = useLoaded(getCircle);
  const [who, setWho] = useState('');
  const [where, setWhere] = useState('');
  const [preset, setPreset] = useState<number>(60);
  const [isCustom, setCustom] = useState(false);
  const [customText, setCustomText] = useState('');
  const [isStarting, setStarting] = useState(false);
  const [hasFailed, setFailed] = useState(false);

  const minutes = isCustom ? customMinutes(customText) : preset;
  const reachable = circle.value?.filter((member) => member.reachable === true).length;
  const gate = gateOf(drill.hasFailed || drill.value !== false, circle.hasFailed, reachable);

  const begin = async () => {
    if (!token || isStarting || gate !== 'open') return;
    setStarting(true);
    setFailed(false);
    const isRunning = await start(token, { client_label: who.trim(), address: where.trim(), minutes });
    if (isRunning) giveWayTo('CheckinArmed');
    else setFailed(true);
    setStarting(false);
  };

  return {
    who,
    setWho,
    where,
    setWhere,
    /** Null while the length is typed. */
    preset: isCustom ? null : preset,
    choosePreset(next: number) {
      setPreset(next);
      setCustom(false);
    },
    chooseCustom: () => setCustom(true),
    customText,
    typeCustom: (text: string) => setCustomText(text.replace(/\D/g, '')),
    minutes,
    gate,
    reachable,
    isCheckingCircle: circle.isLoading,
    reloadCircle: circle.reload,
    isStarting,
    hasFailed,
    begin,
  };
}

function gateOf(isDrillDone: boolean, isCircleUnknown: boolean, reachable: number | undefined): Gate {
  if (!isDrillDone) return 'drill';
  if (isCircleUnknown) return 'circleUnknown';
  if (reachable === undefined) return 'checking';
  return reachable === 0 ? 'nobodyReachable' : 'open';
}
