import type { SafetyState } from '../../chat/records';
import { fmtDayMonth } from '../../ui/text';

/** How often the person's phone has changed before, apart from the change that is being looked at now. */
export function changeHistory({ state, changes }: Pick<SafetyState, 'state' | 'changes'>): string | null {
  const earlier = state === 'unchecked' ? changes.slice(0, -1) : changes;
  const last = earlier.at(-1);
  if (last === undefined) return null;
  const date = fmtDayMonth(last, 'en');
  return earlier.length === 1
    ? `This has happened once before, on ${date}.`
    : `This has happened ${earlier.length} times before, last on ${date}.`;
}
