import { parseJson } from '#/api/http';
import { onSessionLeft } from '#/api/signOut';
import { ignoreFailure } from '#/inBackground';
import { openRoute } from '#/navigation';
import { storage } from '#/platform/storage';
import { createStore } from '#/store';
import type { Alarm } from './client';
import { isLive, wasRaisedSince } from './rules';

const KEY = 'kestrava_unconfirmed_raise';

/** An alarm that was meant to go out. As far as the app knows, it has reached no one. */
interface UnconfirmedRaise {
  /** Milliseconds since 1970. */
  at: number;
  checkinId?: string;
}

interface OwnAlarm {
  unconfirmed: UnconfirmedRaise | null;
  /** Raises whose answer is not there yet. */
  raises: number;
  /** The user's own alarm, as the back end has last named it, for as long as it is live. */
  live: Alarm | null;
}

const { get, patch, subscribe } = createStore<OwnAlarm>({ unconfirmed: null, raises: 0, live: null });

function setUnconfirmed(unconfirmed: UnconfirmedRaise | null) {
  if (unconfirmed === get().unconfirmed) return;
  patch({ unconfirmed });
  const written = unconfirmed ? storage.set(KEY, JSON.stringify(unconfirmed)) : storage.remove(KEY);
  written.catch(ignoreFailure);
}

const restored = storage
  .get(KEY)
  .catch(() => null)
  .then((text) => {
    const raise = parseJson(text ?? '') as UnconfirmedRaise | null;
    if (typeof raise?.at === 'number' && !get().unconfirmed) patch({ unconfirmed: raise });
  });

function forget() {
  setUnconfirmed(null);
  patch({ live: null });
}
onSessionLeft(forget);

/** What is known of the user's own alarm, for the whole app. A raise is kept from its start, in case the app is ended. */
export const ownAlarm = {
  get,
  subscribe,
  raiseBegins(checkinId?: string) {
    // The first of several attempts counts: its alarm may have gone out although the answer got lost.
    if (!get().unconfirmed) setUnconfirmed({ at: Date.now(), checkinId });
    // An earlier alarm may have ended without the app's knowledge, and must not pass for this one if it fails.
    patch({ raises: get().raises + 1, live: null });
  },
  raiseEnds: () => patch({ raises: get().raises - 1 }),
  /** The back end has answered a raise with this alarm. */
  confirm(alarm: Alarm) {
    setUnconfirmed(null);
    patch({ live: alarm });
  },
  /** What the back end says of the alarm with this id or, without one, of the user's current alarm. */
  note(alarm: Alarm | null, id?: string) {
    const { unconfirmed, live } = get();
    if (alarm && isLive(alarm)) {
      patch({ live: alarm });
      if (unconfirmed && wasRaisedSince(alarm, unconfirmed.at)) setUnconfirmed(null);
    } else if (!id || live?.id === id) {
      patch({ live: null });
    }
  },
  /** The user is safe, or has read that the alarm did not go out. */
  forget,
};

/** The user has raised an alarm, or has tried to, and has not ended it. */
export function isOwnAlarmUp(): boolean {
  const { unconfirmed, raises, live } = ownAlarm.get();
  return unconfirmed !== null || raises > 0 || live !== null;
}

/** Shows once more that an alarm did not go out: after a gate has taken its page away, and after a restart. */
export async function reopenFailedRaise(): Promise<void> {
  await restored;
  const { unconfirmed, raises } = get();
  if (unconfirmed && raises === 0) openRoute('AlarmTruth');
}
