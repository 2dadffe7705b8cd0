import { parseJson } from '#/api/http';
import { onSessionLeft } from '#/api/signOut';
import { ignoreFailure } from '#/base/inBackground';
import { storage } from '#/platform/storage';
import { getIncomingAlarm, type IncomingAlarm, incomingOf } from '../checkin/client';
import { readAlarm } from './client';
import { isLive } from './rules';

const KEY = 'kestrava_seen_alarms';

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
});

const without = (id: string) => seen.filter((other) => other !== id);

/** The user has this colleague's alarm in front of her. */
export function noteSeen(id: string): void {
  if (seen.at(-1) !== id) keep([...without(id), id]);
}

/** The colleague's alarm that the back end tells of, unless the user has had it in front of her. */
export async function getUnseenAlarm(token: string): Promise<IncomingAlarm | null> {
  const [alarm] = await Promise.all([getIncomingAlarm(token), restored]);
  return alarm && !seen.includes(alarm.id) ? alarm : null;
}

/**
 * The colleague whom the launcher names. The back end tells of one alarm alone, and of several that the user has seen the
 * others could not be found again: they take turns, and the one that she saw longest ago comes next.
 */
export async function nextInDanger(token: string): Promise<IncomingAlarm | null> {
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
