import { isSessionOver } from '#/api/client';
import type { SentId } from '#/api/records';
import { onSessionLeft } from '#/api/sessionLeft';
import { createStore } from '#/base/store';
import { startCounting } from '#/platform/elapsed';
import { READS_LAG_MS } from '../records';
import type { CheckinSession } from './client';

interface Last {
  checkin: CheckinSession | null;
  age: () => number;
  /** The check-in that a change has begun, extended or ended, until a read knows of that. */
  changedId?: SentId;
}

/**
 * The user's check-in as the back end has last named it, in memory alone: where a call gets through and no data does, the
 * 999 card has its address, and its page the time that is left.
 */
const { get, set, subscribe } = createStore<Last | null>(null);
onSessionLeft(() => set(null));

/** Whether the back end's reads do not know yet what it has answered to the last change. */
function isBehind(read: CheckinSession | null): boolean {
  const { checkin, age, changedId } = get() ?? {};
  if (changedId === undefined || !age || age() > READS_LAG_MS) return false;
  if (!checkin) return read?.id === changedId;
  return read?.id !== changedId || Date.parse(read.due_at) < Date.parse(checkin.due_at);
}

/** What comes after the sign-out is not kept: the next user would read out a stranger's address. */
function keep(token: string, checkin: CheckinSession | null, changedId?: SentId) {
  if (!isSessionOver(token)) set({ checkin, age: startCounting(), changedId });
}

export const lastCheckin = {
  subscribe,
  address: () => get()?.checkin?.address ?? null,
  /** With the back end's clock moved on to the present. */
  get(): CheckinSession | null {
    const last = get();
    if (!last?.checkin) return null;
    const now = Date.parse(last.checkin.now) + last.age();
    return { ...last.checkin, now: new Date(now).toISOString() };
  },
  /** Takes what a change of the check-in with this id has answered. */
  changed: (token: string, checkin: CheckinSession | null, id: SentId) => keep(token, checkin, id),
  /** Takes what a read has answered, and gives what is known then. */
  read(token: string, checkin: CheckinSession | null): CheckinSession | null {
    if (isBehind(checkin)) return lastCheckin.get();
    keep(token, checkin);
    return checkin;
  },
};
