import { wait } from '#/base/wait';
import { ERR_PEER_LIST_UNREADABLE } from './crypto/manager/contacts';
import type { DeviceFindings } from './crypto/manager/deviceFindings';

/** Pauses before each new try; about half a minute in all. */
const SELF_HOLD_DELAYS_MS = [1000, 2000, 4000, 8000, 15000];

export const ERR_SELF_REGISTRY_UNREADABLE = '[crypto] self device registry unreadable';
const HOLD_ERRORS = new Set([ERR_SELF_REGISTRY_UNREADABLE, ERR_PEER_LIST_UNREADABLE]);

/** The two checks of the encryption manager that say whether a message would reach every device it should. */
export interface DeviceListChecks {
  ensureSelfSync(): Promise<void>;
  ensurePeersHeld(peers: string[], findings?: DeviceFindings): Promise<void>;
}

interface ListCheck<Manager> {
  /** None while the manager is not there yet. */
  manager(): Manager | undefined;
  check(manager: Manager): Promise<void>;
}

/**
 * Holds a message back while `check` finds lists of devices unreadable. True when it may go: also after any other
 * failure, which the sending itself will meet. False when the lists stayed unreadable.
 */
export async function gateSelfSync<Manager>({ manager, check }: ListCheck<Manager>): Promise<boolean> {
  for (let attempt = 0; ; attempt += 1) {
    if (await mayGo(manager(), check)) return true;
    const delay = SELF_HOLD_DELAYS_MS[attempt];
    if (delay === undefined) return false;
    await wait(delay);
  }
}

async function mayGo<Manager>(manager: Manager | undefined, check: (manager: Manager) => Promise<void>) {
  if (!manager) return false;
  try {
    await check(manager);
    return true;
  } catch (error) {
    return !(error instanceof Error && HOLD_ERRORS.has(error.message));
  }
}
