import { isSessionOver } from '#/api/client';
import { onSessionLeft } from '#/api/signOut';
import { createStore } from '#/base/store';
import { startCounting } from '#/platform/elapsed';
import type { CheckinSession } from './client';

/**
 * The user's check-in as it was last read, in memory alone: where a call gets through and no data does, the 999 card has
 * its address, and its page the time that is left.
 */
const { get, set, subscribe } = createStore<{ checkin: CheckinSession; age: () => number } | null>(null);
onSessionLeft(() => set(null));

export const lastCheckin = {
  subscribe,
  address: () => get()?.checkin.address ?? null,
  /** With the back end's clock moved on to the present. */
  get(): CheckinSession | null {
    const last = get();
    if (!last) return null;
    const now = Date.parse(last.checkin.now) + last.age();
    return { ...last.checkin, now: new Date(now).toISOString() };
  },
  /** An answer that comes after the sign-out is not noted: the next user would read out a stranger's address. */
  note(token: string, checkin: CheckinSession | null) {
    if (!isSessionOver(token)) set(checkin && { checkin, age: startCounting() });
  },
};
