import { isSessionOver } from '#/api/client';
import { parseJson } from '#/api/http';
import { onSessionLeft } from '#/api/sessionLeft';
import { ignoreFailure } from '#/base/inBackground';
import { createStore } from '#/base/store';
import { order } from '#/navigation';
import { startCounting } from '#/platform/elapsed';
import { storage } from '#/platform/storage';
import { READS_LAG_MS } from '../records';
import { type Alarm, readAlarm } from './client';
import { nothingKnown, type OwnAlarm, type OwnAlarmEvent, reduceOwnAlarm } from './ownAlarmState';

const KEY = 'kestrava_unconfirmed_raise';

const { get, set, patch, subscribe } = createStore(nothingKnown);

subscribe(() => order.tell({ ownAlarm: get().live !== null || get().unconfirmedRaise !== null }));

void storage
  .get(KEY)
  .catch(() => null)
  .then((text) => {
    const unconfirmedRaise = parseJson(text ?? '') as OwnAlarm['unconfirmedRaise'];
    if (typeof unconfirmedRaise?.at === 'number' && !get().unconfirmedRaise) patch({ unconfirmedRaise });
  });

/** Milliseconds since the back end has answered a raise with an alarm. */
let sinceRaise = () => Number.POSITIVE_INFINITY;
/** Aborted when the next raise begins. */
let nextRaise = new AbortController();

function apply(event: OwnAlarmEvent) {
  if (event.t === 'confirmed') sinceRaise = startCounting();
  if (event.t === 'raiseBegins') {
    nextRaise.abort();
    nextRaise = new AbortController();
  }
  const before = get().unconfirmedRaise;
  set(reduceOwnAlarm(get(), event));
  const raise = get().unconfirmedRaise;
  if (raise === before) return;
  const written = raise ? storage.set(KEY, JSON.stringify(raise)) : storage.remove(KEY);
  written.catch(ignoreFailure);
}
onSessionLeft(() => apply({ t: 'signedOut' }));

/** What is known of the user's own alarm, for the whole app. A raise is kept from its start, in case the app is ended. */
export const ownAlarm = {
  get,
  subscribe,
  apply,
  /** For whatever would end an alarm: the user may be in danger again before it has reached the back end. */
  untilNextRaise: (): AbortSignal => nextRaise.signal,
};

/** Reads the user's own alarm: without an id, the current one. */
export async function readOwnAlarm(token: string, id?: string): Promise<Alarm | null> {
  const alarm = await readAlarm(token, id);
  if (!isSessionOver(token)) ownAlarm.apply({ t: 'read', alarm, id, mayLag: sinceRaise() <= READS_LAG_MS });
  return alarm;
}
