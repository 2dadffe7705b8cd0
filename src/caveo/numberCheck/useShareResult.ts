import { useEffect, useState } from 'react';
import { type ContactCheckRow, checkNumbers, numbersFromText } from '../lookup';

interface Result {
  share: object;
  /** null: the check has failed. */
  rows: ContactCheckRow[] | null;
}

const check = async (text: string) => checkNumbers(numbersFromText(text));

/**
 * The verdicts on every number in a shared text. `share` is the route's record of it, a new one each time something is
 * shared: the same text is checked again, and the verdicts on an earlier one are never shown for it.
 */
export function useShareResult(share: { sharedText?: string }) {
  const [result, setResult] = useState<Result | null>(null);
  const [attempt, setAttempt] = useState(0);

  useEffect(() => {
    let isWanted = true;
    const show = (rows: ContactCheckRow[] | null) => {
      if (isWanted) setResult({ share, rows });
    };
    check(share.sharedText ?? '').then(show, () => show(null));
    return () => {
      isWanted = false;
    };
  }, [share, attempt]);

  const current = result?.share === share ? result : null;
  return {
    rows: current?.rows ?? null,
    hasFailed: current !== null && current.rows === null,
    retry() {
      setResult(null);
      setAttempt(attempt + 1);
    },
  };
}
