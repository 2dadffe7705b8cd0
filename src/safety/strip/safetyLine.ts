import { isSessionOver } from '#/api/client';
import { onSessionLeft } from '#/api/sessionLeft';
import { createStore } from '#/base/store';
import { colleagueInDanger, lookForColleagues } from '../alarm/colleaguesInDanger';
import { ownAlarm, readOwnAlarm } from '../alarm/ownAlarm';
import { hasReachedNobody } from '../alarm/rules';
import { type CheckinSession, getCurrentCheckin, type IncomingAlarm } from '../checkin/client';
import { lastCheckin } from '../checkin/lastCheckin';
import { type CircleMember, getCircle } from '../circle/client';

type CheckinState =
  { kind: 'idle' } | { kind: 'error' } | { kind: 'running'; session: CheckinSession; names: string[] };

/** The most urgent safety fact about the user. */
export type SafetyCardState =
  | CheckinState
  /** Without an id: one that the back end has not confirmed. */
  | { kind: 'ownAlarm'; alarmId?: string; alarmState: 'open' | 'timed_out'; reachedNobody: boolean }
  | { kind: 'alarm'; alarm: IncomingAlarm };

const checkin = createStore<CheckinState>({ kind: 'idle' });

/** An alarm that the phone knows of stays until an answer says that it is over. */
function mostUrgent(): SafetyCardState {
  const { live, unanswered, unconfirmedRaise, raises } = ownAlarm.get();
  // A later raise that reached no one says more than an earlier alarm that nobody answered.
  const own = live ?? (unconfirmedRaise ? null : unanswered);
  if (own) {
    const alarmState = live ? 'open' : 'timed_out';
    return { kind: 'ownAlarm', alarmId: own.id, alarmState, reachedNobody: hasReachedNobody(own) };
  }
  const alarm = colleagueInDanger.get();
  if (alarm) return { kind: 'alarm', alarm };
  if (unconfirmedRaise && raises === 0) return { kind: 'ownAlarm', alarmState: 'open', reachedNobody: true };
  return checkin.get();
}

const line = createStore(mostUrgent());
for (const { subscribe } of [ownAlarm, colleagueInDanger, checkin]) subscribe(() => line.set(mostUrgent()));

async function readCheckin(token: string): Promise<CheckinState> {
  const session = await getCurrentCheckin(token);
  if (session?.state !== 'running') return { kind: 'idle' };
  return { kind: 'running', session, names: firstNames(await getCircle(token).catch(() => [])) };
}

/** What is known of the check-in where the back end cannot be asked: a running one runs on until its time is over. */
function lastKnown(): CheckinState {
  const session = lastCheckin.get();
  if (session?.state !== 'running' || Date.parse(session.due_at) <= Date.parse(session.now)) return { kind: 'error' };
  const shown = checkin.get();
  return { kind: 'running', session, names: shown.kind === 'running' ? shown.names : [] };
}

/** All are asked at once: on a dead line each takes its time. */
async function look(token: string): Promise<void> {
  await Promise.allSettled([
    readOwnAlarm(token),
    lookForColleagues(token),
    readCheckin(token)
      .catch(lastKnown)
      .then((state) => {
        if (!isSessionOver(token)) checkin.set(state);
      }),
  ]);
}

let underWay: Promise<void> | null = null;
onSessionLeft(() => {
  underWay = null;
  checkin.set({ kind: 'idle' });
});

/** What the launcher's line says. */
export const safetyLine = {
  get: line.get,
  subscribe: line.subscribe,
  /** Asks the back end anew, unless an earlier question is still out. */
  refresh(token: string): Promise<void> {
    underWay ??= look(token).finally(() => {
      underWay = null;
    });
    return underWay;
  },
};

/** The people who would hear the alarm, each by the first of their names. */
function firstNames(members: CircleMember[]) {
  return members
    .filter(({ state, reachable }) => state === 'accepted' && reachable)
    .map(({ member_name }) => member_name?.trim().split(/\s+/)[0] ?? '')
    .filter((name) => name);
}
