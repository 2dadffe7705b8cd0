import { isSessionOver } from '#/api/client';
import { parseJson } from '#/api/http';
import { onSessionLeft } from '#/api/sessionLeft';
import { ignoreFailure } from '#/base/inBackground';
import { createStore } from '#/base/store';
import { storage } from '#/platform/storage';
import { getIncomingAlarm, type IncomingAlarm, incomingOf } from '../checkin/client';
import { type Alarm, readAlarm } from './client';
import { isLive } from './rules';

const KEY = 'kestrava_seen_alarms';

/** The colleague whom the launcher names. */
const { get, set, subscribe } = createStore<IncomingAlarm | null>(null);
export const colleagueInDanger = { get, subscribe };

/** The alarms whose page the user has seen, the last one at the end. It outlives a restart. */
let seen: readonly string[] = [];

const restored = storage
  .get(KEY)
  .catch(() => null)
  .then((text) => {
    const before = parseJson(text ?? '');
    if (Array.isArray(before)) seen = [...before.filter((id) => !seen.includes(id)), ...seen];
  });

function keep(next: readonly string[]) {
  seen = next;
  storage.set(KEY, JSON.stringify(next)).catch(ignoreFailure);
}
onSessionLeft(() => {
  seen = [];
  set(null);
});

const without = (id: string) => seen.filter((other) => other !== id);

/** The user has the page of a colleague's alarm in front of her, which has read this. */
export function noteSeen(id: string, alarm: Alarm | null): void {
  if (alarm && seen.at(-1) !== id) keep([...without(id), id]);
  if ((get()?.id ?? id) === id) set(alarm && isLive(alarm) ? incomingOf(alarm) : null);
}

/** Looks which colleague the launcher has to name. */
export async function lookForColleagues(token: string): Promise<void> {
  const next = await nextInDanger(token);
  if (!isSessionOver(token)) set(next);
}

/** The colleague's alarm that the back end tells of, unless the user has had it in front of her. */
export async function getUnseenAlarm(token: string): Promise<IncomingAlarm | null> {
  const [alarm] = await Promise.all([getIncomingAlarm(token), restored]);
  return alarm && !seen.includes(alarm.id) ? alarm : null;
}

/**
 * The back end tells of one alarm alone, and of several that the user has seen the
 * others could not be found again: they take turns, and the one that she saw longest ago comes next.
 */
async function nextInDanger(token: string): Promise<IncomingAlarm | null> {
  const [named] = await Promise.all([getIncomingAlarm(token), restored]);
  const before = named ? seen.slice(0, Math.max(0, seen.indexOf(named.id))) : [];
  for (const id of before) {
    const alarm = await readAlarm(token, id).catch(() => undefined);
    if (alarm === undefined) break;
    if (alarm && isLive(alarm)) return incomingOf(alarm);
    // The session may have ended meanwhile, and then nothing is written any more.
    if (seen.includes(id)) keep(without(id));
  }
  return named;
}
