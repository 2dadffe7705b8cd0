import { useRef, useState } from 'react';
import { type Change, type Outcome, settle } from '#/api/outcome';

/** One change at a time. Changes that must not wait for each other have a `useChange` each. */
export function useChange() {
  const [isBusy, setBusy] = useState(false);
  const isMaking = useRef(false);
  const last = useRef<{ about: string; outcome: Outcome } | null>(null);

  /**
   * Makes a change and resolves with how it ended; with undefined while another one is under way. `about` names what
   * is sent: while it stays the same, an attempt with an unknown end is looked up before anything is sent again.
   */
  async function make<Answer>(change: Change<Answer>, about = ''): Promise<Outcome<Answer> | undefined> {
    if (isMaking.current) return undefined;
    isMaking.current = true;
    setBusy(true);
    const outcome = await settle(change, last.current?.about === about ? last.current.outcome : undefined);
    last.current = { about, outcome };
    isMaking.current = false;
    setBusy(false);
    return outcome;
  }

  return { isBusy, make };
}
