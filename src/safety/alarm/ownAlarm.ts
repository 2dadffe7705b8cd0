import { isSessionOver } from '#/api/client';
import { parseJson } from '#/api/http';
import type { SentId } from '#/api/records';
import { onSessionLeft } from '#/api/signOut';
import { ignoreFailure } from '#/base/inBackground';
import { createStore } from '#/base/store';
import { order } from '#/navigation';
import { startCounting } from '#/platform/elapsed';
import { storage } from '#/platform/storage';
import { READS_LAG_MS } from '../records';
import { type Alarm, readAlarm } from './client';
import { isLive, wasRaisedSince } from './rules';

const KEY = 'kestrava_unconfirmed_raise';

/** An alarm that was meant to go out. As far as the app knows, it has reached no one. */
export interface UnconfirmedRaise {
  /** Milliseconds since 1970. */
  at: number;
  checkinId?: SentId;
}

interface OwnAlarm {
  unconfirmed: UnconfirmedRaise | null;
  /** Raises whose answer is not there yet. */
  raises: number;
  /** The user's own alarm, as the back end has last named it, for as long as it is live. */
  live: Alarm | null;
  /** The last one, if it has ended without an answer. */
  unanswered: Alarm | null;
  /** The alarm that the user has ended last. A reading that still has it as live was asked for before that. */
  endedId?: string;
}

const { get, patch, subscribe } = createStore<OwnAlarm>({
  unconfirmed: null,
  raises: 0,
  live: null,
  unanswered: null,
});

subscribe(() => order.tell({ ownAlarm: get().live !== null || get().unconfirmed !== null }));

function setUnconfirmed(unconfirmed: UnconfirmedRaise | null) {
  if (unconfirmed === get().unconfirmed) return;
  patch({ unconfirmed });
  const written = unconfirmed ? storage.set(KEY, JSON.stringify(unconfirmed)) : storage.remove(KEY);
  written.catch(ignoreFailure);
}

void storage
  .get(KEY)
  .catch(() => null)
  .then((text) => {
    const raise = parseJson(text ?? '') as UnconfirmedRaise | null;
    if (typeof raise?.at === 'number' && !get().unconfirmed) patch({ unconfirmed: raise });
  });

function clear() {
  setUnconfirmed(null);
  patch({ live: null, unanswered: null });
}
onSessionLeft(clear);

/** Milliseconds since the back end has answered a raise with an alarm. */
let sinceRaise = () => Number.POSITIVE_INFINITY;
/** Aborted when the next raise begins. */
let nextRaise = new AbortController();

/** What is known of the user's own alarm, for the whole app. A raise is kept from its start, in case the app is ended. */
export const ownAlarm = {
  get,
  subscribe,
  /** An earlier alarm stays beside the raise until the back end says that it is over: a colleague may be on her way. */
  raiseBegins(checkinId?: SentId) {
    nextRaise.abort();
    nextRaise = new AbortController();
    // The first of several attempts counts: its alarm may have gone out although the answer got lost.
    setUnconfirmed({ at: Date.now(), checkinId, ...get().unconfirmed });
    patch({ raises: get().raises + 1 });
  },
  /** For whatever would end an alarm: the user may be in danger again before it has reached the back end. */
  untilNextRaise: (): AbortSignal => nextRaise.signal,
  raiseEnds: () => patch({ raises: get().raises - 1 }),
  /** The back end has answered a raise with this alarm. */
  confirm(alarm: Alarm) {
    sinceRaise = startCounting();
    setUnconfirmed(null);
    patch({ live: alarm, unanswered: null, endedId: undefined });
  },
  /**
   * What the back end says of the alarm with this id or, without one, of the user's current alarm. Its reads may not know
   * yet of one that was raised just now, and still tell of the one before.
   */
  note(alarm: Alarm | null, id?: string) {
    const { unconfirmed, live, endedId } = get();
    const isUp = alarm !== null && isLive(alarm) && alarm.id !== endedId;
    const isBehind = live !== null && alarm?.id !== live.id && sinceRaise() <= READS_LAG_MS;
    if (isUp && !isBehind) patch({ live: alarm });
    else if (live && !isBehind && (alarm?.id === live.id || !id || id === live.id)) patch({ live: null });

    patch({ unanswered: alarm?.state === 'timed_out' ? alarm : null });

    // One that has ended since had gone out, too.
    if (unconfirmed && alarm && wasRaisedSince(alarm, unconfirmed.at)) setUnconfirmed(null);
  },
  /** The user is safe, or has read that the alarm did not go out. A raise that is under way may still fail. */
  forget(ended?: Alarm) {
    patch({ endedId: ended?.id });
    if (get().raises === 0) clear();
    else patch({ live: null });
  },
  /** The session has ended. */
  clear,
};

/** Reads the user's own alarm: without an id, the current one. */
export async function readOwnAlarm(token: string, id?: string): Promise<Alarm | null> {
  const alarm = await readAlarm(token, id);
  if (!isSessionOver(token)) ownAlarm.note(alarm, id);
  return alarm;
}
