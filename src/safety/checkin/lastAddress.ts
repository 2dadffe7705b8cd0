import { isSessionOver } from '#/api/client';
import { onSessionLeft } from '#/api/signOut';
import { createStore } from '#/store';

/**
 * The address of the user's check-in, as it was last read. The 999 card needs it most where a call gets through and no
 * data does. It is kept in memory alone.
 */
const { get, set, subscribe } = createStore<string | null>(null);
onSessionLeft(() => set(null));

export const lastAddress = {
  get,
  subscribe,
  /** An answer that comes after the sign-out is not noted: the next user would read out a stranger's address. */
  note(token: string, checkin: { address: string | null } | null) {
    if (!isSessionOver(token)) set(checkin?.address ?? null);
  },
};
