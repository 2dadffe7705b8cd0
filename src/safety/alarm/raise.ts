import { ApiError } from '#/api/http';
import { keepRoute, openEmergencyCard, openRoute } from '#/navigation';
import { vibrate } from '#/platform/feedback';
import { raiseAlarm } from './client';

export const PANIC_REENTRY_MS = 1500;

/** What the status page is opened with after a raise; null when the session turned out to be over. */
export type RaiseOutcome = { alarmId: string } | { raiseFailed: true; sessionId?: string } | null;

/** The raises whose answer is still out, by check-in: whoever asks for the same one again waits for that answer. */
const underWay = new Map<string | undefined, Promise<RaiseOutcome>>();

/** Raises the user's alarm, tied to a check-in where one is given. Never fails: the outcome says how it went. */
export function raise(token: string, checkinId?: string): Promise<RaiseOutcome> {
  const earlier = underWay.get(checkinId);
  if (earlier) return earlier;
  const failure = { raiseFailed: true as const, sessionId: checkinId };
  const outcome = raiseAlarm(token, checkinId)
    .then((alarm) => (alarm ? { alarmId: alarm.id } : failure))
    .catch((error) => (error instanceof ApiError && error.status === 401 ? null : failure))
    .finally(() => underWay.delete(checkinId));
  underWay.set(checkinId, outcome);
  return outcome;
}

/** Leads to what has come of a raise, or to the emergency number where the app can reach nobody any more. */
export const showOutcome = (outcome: RaiseOutcome, isOpen = false) => {
  if (!outcome) openEmergencyCard();
  else if (isOpen) keepRoute('AlarmTruth', outcome);
  else openRoute('AlarmTruth', outcome);
};

let isHeldBack = false;

/** The alarm behind a completed hold of the tab bar: one at a time, and none right after another. */
export async function raisePanicAlarm(token: string | null): Promise<void> {
  if (isHeldBack || !token) return;
  isHeldBack = true;
  vibrate(40);
  showOutcome(await raise(token));
  setTimeout(() => {
    isHeldBack = false;
  }, PANIC_REENTRY_MS);
}
