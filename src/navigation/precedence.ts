/** What she would lose if this were covered, or came late. */
export type Level =
  /** Nothing that cannot wait. */
  | 'page'
  /** A gate that can wait: the forced update, the lock that only a renewed session brings. */
  | 'update'
  /** A call, ringing or taken. */
  | 'call'
  /** Raises, shows or answers an alarm; the emergency cards; a check-in that is running. */
  | 'safety'
  /** Has to know first who holds the phone. */
  | 'lock';

export interface Thing {
  level: Level;
  /** The user has just tapped for it, or it answers what she did on the very page in front. */
  asked?: boolean;
}

const LEVEL: Record<Level, number> = { page: 0, update: 1, call: 2, safety: 3, lock: 4 };

const isGate = ({ level }: Thing) => level === 'update' || level === 'lock';

/** Whether what comes may take the place of what is in front. If not, it waits, and is asked about at every change. */
export function opensNow(comes: Thing, inFront: Thing, isRaising: boolean): boolean {
  if (isRaising) return false;
  if (comes.asked && !isGate(inFront)) return true;
  return inFront.level === 'page' || LEVEL[comes.level] > LEVEL[inFront.level];
}
