import { useEffect, useState } from 'react';
import { type ContactCheckRow, checkNumbers, numbersFromText } from '../lookup';

interface Result {
  text: string;
  /** null: the check has failed. */
  rows: ContactCheckRow[] | null;
}

/** The verdicts on every number in a text. Those on an earlier text are never shown for it, not even for a moment. */
export function useShareResult(text: string) {
  const [result, setResult] = useState<Result | null>(null);
  const [attempt, setAttempt] = useState(0);

  useEffect(() => {
    let isWanted = true;
    const show = (rows: ContactCheckRow[] | null) => {
      if (isWanted) setResult({ text, rows });
    };
    checkNumbers(numbersFromText(text)).then(show, () => show(null));
    return () => {
      isWanted = false;
    };
  }, [text, attempt]);

  const current = result?.text === text ? result : null;
  return {
    rows: current?.rows ?? null,
    hasFailed: current !== null && current.rows === null,
    retry() {
      setResult(null);
      setAttempt(attempt + 1);
    },
  };
}
