import { useEffect, useRef } from 'react';
import { say } from '#/platform/screenReader';
import { useIsInSight } from './Covered';

/** Says a text when it appears and when it changes: once, and only in sight. */
export function useSaid(words: string | null | undefined | false): void {
  const text = words ? words.trim() : '';
  const isInSight = useIsInSight();
  const said = useRef<string>(undefined);
  useEffect(() => {
    if (!text) said.current = undefined;
    else if (isInSight && text !== said.current) {
      said.current = text;
      say(text);
    }
  }, [text, isInSight]);
}
