import { isSessionOver } from '#/api/client';
import type { Destination } from '#/navigation';
import { getUnseenAlarm } from './alarm/colleaguesInDanger';
import { type CheckinSession, getCurrentCheckin } from './checkin/client';
import { progressOf } from './strip/rules';

/** The back end sends a nudge no earlier before the end. */
const NUDGE_MINUTES = 5;

/** The end of the check-in whose nudge was found before: she has seen it, or has left its page. */
let nudgedUntil: string | undefined;

function isNudgeMissed(checkin: CheckinSession) {
  const { minutesLeft, elapsed } = progressOf(checkin);
  if (checkin.state !== 'running' || minutesLeft > NUDGE_MINUTES || elapsed < 0.5) return false;
  const isNew = checkin.due_at !== nudgedUntil;
  nudgedUntil = checkin.due_at;
  return isNew;
}

/**
 * The pages that pushes lead to and that the user has not seen: a colleague's alarm, and a check-in that is nearly up. Where
 * Android has ended the app, the tap on a push's notification starts it and is lost.
 */
export async function findMissed(token: string): Promise<Destination[]> {
  const none = () => null;
  const [alarm, checkin] = await Promise.all([getUnseenAlarm(token).catch(none), getCurrentCheckin(token).catch(none)]);
  if (isSessionOver(token)) return [];
  const pages: Destination[] = [];
  if (checkin && isNudgeMissed(checkin)) pages.push({ route: 'Nudge' });
  if (alarm)
    pages.push({ route: 'AlarmAlert', params: { alarmId: alarm.id, ownerName: alarm.ownerName ?? undefined } });
  return pages;
}
