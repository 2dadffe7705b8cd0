import { useRef, useState } from 'react';
import { type Change, createAttempts, type Outcome } from '#/api/outcome';
import { prolongTap } from '#/platform/touch';

/** One change at a time. Changes that must not wait for each other have a `useChange` each. */
export function useChange() {
  const [isBusy, setBusy] = useState(false);
  const isMaking = useRef(false);
  const [attempt] = useState(createAttempts);

  /**
   * Makes a change and resolves with how it ended; with undefined while another one is under way. `about` names what
   * is sent: while it stays the same, an attempt with an unknown end is looked up before anything is sent again.
   */
  async function make<Answer>(change: Change<Answer>, about = ''): Promise<Outcome<Answer> | undefined> {
    if (isMaking.current) return undefined;
    isMaking.current = true;
    setBusy(true);
    const outcome = await attempt(change, about);
    isMaking.current = false;
    prolongTap();
    setBusy(false);
    return outcome;
  }

  return { isBusy, make };
}
