import { isSessionOver } from '#/api/client';
import { settle } from '#/api/outcome';
import type { SentId } from '#/api/records';
import { emergencyCard, holds, openOutcome, type RouteRequest } from '#/navigation';
import { vibrate } from '#/platform/feedback';
import { lastCheckin } from '../checkin/lastCheckin';
import { raiseAlarm } from './client';
import { ownAlarm } from './ownAlarm';

export const PANIC_REENTRY_MS = 1500;

/** Raises that wait for their answer, by check-in. A second raise for the same check-in waits for the same answer. */
const underWay = new Map<SentId | undefined, Promise<RouteRequest>>();

/** Raises the user's alarm, tied to a check-in where one is given. Never fails: it resolves with the page to show. */
export function raise(token: string | null, checkinId?: SentId): Promise<RouteRequest> {
  const earlier = underWay.get(checkinId);
  if (earlier) return earlier;
  if (!token || isSessionOver(token)) return Promise.resolve(emergencyCard);
  ownAlarm.apply({ t: 'raiseBegins', at: Date.now(), checkinId });
  const letPagesOpen = holds.keepPagesBack();
  const outcome = send(token, checkinId).finally(() => {
    underWay.delete(checkinId);
    ownAlarm.apply({ t: 'raiseEnds' });
    // By then its page has been asked for, and comes before any other.
    setTimeout(letPagesOpen);
  });
  underWay.set(checkinId, outcome);
  return outcome;
}

/** If the session has ended meanwhile, its page gives way to the emergency number. */
const pageOf = (alarmId?: string): RouteRequest => ({
  route: 'AlarmTruth',
  params: alarmId ? { alarmId } : undefined,
});

async function send(token: string, checkinId?: SentId): Promise<RouteRequest> {
  // It is forgotten with the session.
  const address = lastCheckin.address();
  const outcome = await settle(raiseAlarm(token, checkinId));
  if (outcome.end === 'done') {
    ownAlarm.apply({ t: 'confirmed', alarm: outcome.answer });
    return pageOf(outcome.answer.id);
  }
  if (!isSessionOver(token)) return pageOf();
  ownAlarm.apply({ t: 'signedOut' });
  return address ? { ...emergencyCard, params: { address } } : emergencyCard;
}

let isHeldBack = false;

/** The alarm behind a completed hold of the tab bar: one at a time, and none right after another. */
export async function raisePanicAlarm(token: string | null): Promise<void> {
  if (isHeldBack) return;
  isHeldBack = true;
  vibrate(40);
  await openOutcome(raise(token));
  setTimeout(() => {
    isHeldBack = false;
  }, PANIC_REENTRY_MS);
}
