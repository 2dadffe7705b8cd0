import { useEffect, useEffectEvent, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { ensureFullScreenIntentPermission, showSessionNotification } from '#/api/checkinNotification';
import { useDraft } from '#/ui/drafts';
import { useChange, useLoaded } from '#/ui/loading';
import { getCircle } from '../circle/client';
import { getDrillDone } from '../records';
import { useLeave } from '../useLeave';
import { useWayOut } from '../useWayOut';
import { startCheckin } from './client';
import { customMinutes } from './rules';

/** What stands between the user and a check-in; "checking" until the circle has been read. */
type Obstacle = 'drill' | 'circleUnknown' | 'nobodyReachable' | 'checking';

/** An older draft is about an earlier visit, and its address would lead the user's three to the wrong place. */
const DRAFT_LASTS_MS = 30 * 60_000;

const BLANK = { who: '', where: '', preset: 60, isCustom: false, customText: '', editedAt: 0 };

/** The form of a new check-in, and whether it can be started. */
export function useStart() {
  const { token } = useAuth();
  const { giveWayTo } = useLeave();
  const drill = useLoaded(getDrillDone);
  // The back end's own answer may be late.
  const { value: hasRehearsed } = useDraft('safety.rehearsed', false);
  const circle = useLoaded(getCircle);
  const draft = useDraft('safety.checkin', BLANK);
  const { who, where, preset, isCustom, customText } = draft.value;
  const edit = (changes: Partial<typeof BLANK>) => draft.patch({ ...changes, editedAt: Date.now() });
  const { isBusy: isStarting, make } = useChange();
  const [isRunning, setRunning] = useState(false);
  const [hasFailed, setFailed] = useState(false);
  useWayOut(isRunning, () => giveWayTo('CheckinArmed'), true);

  const dropOld = useEffectEvent(() => {
    if (Math.abs(Date.now() - draft.value.editedAt) > DRAFT_LASTS_MS) draft.clear();
  });
  useEffect(() => dropOld(), []);

  const minutes = isCustom ? customMinutes(customText) : preset;
  const reachable = circle.value?.filter((member) => member.reachable === true).length;
  const obstacle = obstacleOf(hasRehearsed || drill.hasFailed || drill.value !== false, circle.hasFailed, reachable);

  const begin = async () => {
    if (!token || obstacle) return;
    setFailed(false);
    const plan = { client_label: who.trim(), address: where.trim(), minutes };
    const outcome = await make(startCheckin(token, plan), JSON.stringify(plan));
    if (!outcome) return;
    if (outcome.end === 'done') {
      showSessionNotification(outcome.answer, token);
      void ensureFullScreenIntentPermission();
    } else if (outcome.error.status !== 409) {
      return setFailed(true);
    }
    // With 409, one runs already.
    draft.clear();
    setRunning(true);
  };

  return {
    who,
    setWho: (text: string) => edit({ who: text }),
    where,
    setWhere: (text: string) => edit({ where: text }),
    /** Null while the length is typed. */
    preset: isCustom ? null : preset,
    choosePreset: (next: number) => edit({ preset: next, isCustom: false }),
    chooseCustom: () => edit({ isCustom: true }),
    customText,
    typeCustom: (text: string) => edit({ customText: text.replace(/\D/g, '') }),
    minutes,
    /** Null where a check-in can be started. */
    obstacle,
    reachable,
    isCheckingCircle: circle.isLoading,
    reloadCircle: circle.reload,
    isStarting,
    hasFailed,
    begin,
  };
}

function obstacleOf(isDrillDone: boolean, isCircleUnknown: boolean, reachable: number | undefined): Obstacle | null {
  if (!isDrillDone) return 'drill';
  if (isCircleUnknown) return 'circleUnknown';
  if (reachable === undefined) return 'checking';
  return reachable === 0 ? 'nobodyReachable' : null;
}
