import { type Alarm, getCurrentAlarm } from '../alarm/client';
import { nextInDanger } from '../alarm/colleaguesInDanger';
import { ownAlarm } from '../alarm/ownAlarm';
import { type CheckinSession, getCurrentCheckin, type IncomingAlarm } from '../checkin/client';
import { type CircleMember, getCircle } from '../circle/client';

const MINUTE_MS = 60_000;

/** The most urgent safety fact about the user. */
export type SafetyCardState =
  /** Nothing has been answered yet. */
  | { kind: 'unknown' }
  | { kind: 'idle' }
  | { kind: 'error' }
  /** Without an id: one that the back end has not confirmed. */
  | { kind: 'ownAlarm'; alarmId?: string; alarmState: 'open' | 'timed_out'; reachedNobody: boolean }
  /** `raisedAt` is by the phone's own clock, in milliseconds since 1970. */
  | { kind: 'alarm'; alarmId: string; ownerName: string | null; raisedAt: number }
  | { kind: 'running'; session: CheckinSession; names: string[] };

export const isAlarm = ({ kind }: SafetyCardState) => kind === 'alarm' || kind === 'ownAlarm';

/** How long an answer may take before the others are shown without it. */
const PATIENCE_MS = 3000;

/**
 * Asks the back end for that fact: the user's own alarm, then a colleague's, then her check-in. An alarm that is
 * shown already stays until an answer says that it is over. On a slow line `showEarly` gets what is known by then.
 */
export async function readSafety(
  token: string,
  shown: SafetyCardState,
  showEarly?: (soFar: SafetyCardState) => void,
): Promise<SafetyCardState> {
  // All are asked at once, since on a bad line each takes its time; they are heard in the order of their weight.
  const own = settled(getCurrentAlarm(token)).then((alarm) => {
    if (alarm === FAILED) return alarm;
    ownAlarm.note(alarm);
    const { live, endedId } = ownAlarm.get();
    // The back end's reads may not know yet of one that was raised or ended just now.
    return live ?? (alarm?.id === endedId ? null : alarm);
  });
  const incoming = settled(nextInDanger(token));
  const checkin = settled(getCurrentCheckin(token));
  let circle: ReturnType<typeof settled<CircleMember[]>> | undefined;
  const members = () => (circle ??= settled(getCircle(token)));

  const answers = { own, incoming, checkin, members };
  const timer = setTimeout(async () => showEarly?.(await weigh(answers, shown, ifThere)), PATIENCE_MS);
  const all = await weigh(answers, shown, (answer) => answer);
  clearTimeout(timer);
  return all;
}

interface Answers {
  own: Promise<Alarm | null | typeof FAILED>;
  incoming: Promise<IncomingAlarm | null | typeof FAILED>;
  checkin: Promise<CheckinSession | null | typeof FAILED>;
  members(): Promise<CircleMember[] | typeof FAILED>;
}

async function weigh(
  answers: Answers,
  shown: SafetyCardState,
  hear: <Answer>(answer: Promise<Answer>) => Promise<Answer | typeof FAILED>,
): Promise<SafetyCardState> {
  const own = await hear(answers.own);
  if (own === FAILED) {
    if (shown.kind === 'ownAlarm') return shown;
  } else if (own && own.state !== 'stood_down') {
    return {
      kind: 'ownAlarm',
      alarmId: own.id,
      alarmState: own.state === 'timed_out' ? 'timed_out' : 'open',
      reachedNobody: own.reachable_at_raise === 0,
    };
  }

  const incoming = await hear(answers.incoming);
  if (incoming === FAILED) {
    // Another record, so that its age is worked out anew.
    if (shown.kind === 'alarm') return { ...shown };
  } else if (incoming) {
    const { id, ownerName, raisedAt, serverNow } = incoming;
    return { kind: 'alarm', alarmId: id, ownerName, raisedAt: Date.now() - timeBetween(raisedAt, serverNow) };
  }

  const session = await hear(answers.checkin);
  if (session === FAILED) return { kind: 'error' };
  if (session?.state !== 'running') return { kind: 'idle' };
  const members = await hear(answers.members());
  return { kind: 'running', session, names: members === FAILED ? [] : firstNames(members) };
}

const FAILED = Symbol('failed');
const settled = <Answer>(answer: Promise<Answer>): Promise<Answer | typeof FAILED> => answer.catch(() => FAILED);
/** An answer that has not come yet counts as none. */
const ifThere = <Answer>(answer: Promise<Answer>) => Promise.race([answer, FAILED]) as Promise<Answer | typeof FAILED>;

const timeBetween = (from: string | null, to: string | null) =>
  Math.max(0, Date.parse(to ?? '') - Date.parse(from ?? '')) || 0;

/** The people who would hear the alarm, each by the first of their names. */
function firstNames(members: CircleMember[]) {
  return members
    .filter(({ state, reachable }) => state === 'accepted' && reachable)
    .map(({ member_name }) => member_name?.trim().split(/\s+/)[0] ?? '')
    .filter((name) => name);
}

/** How far a check-in has come, by the back end's clock at the time of its record. */
export function progressOf({ started_at, due_at, now }: CheckinSession) {
  const due = Date.parse(due_at);
  const left = due - Date.parse(now);
  const share = left / Math.max(1, due - Date.parse(started_at));
  return { minutesLeft: Math.max(0, Math.round(left / MINUTE_MS)), elapsed: 1 - Math.min(1, Math.max(0, share)) };
}
