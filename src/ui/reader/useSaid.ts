import { useEffect, useRef } from 'react';
import { say } from '#/platform/screenReader';
import { useIsInSight } from './Covered';

/**
 * Says a text when it appears and when it changes: once, and only in sight. Another `event` with the same words is said,
 * too.
 */
export function useSaid(words: string | null | undefined | false, event?: string): void {
  const text = words ? words.trim() : '';
  const isInSight = useIsInSight();
  const said = useRef<string>(undefined);
  const key = `${event} ${text}`;
  useEffect(() => {
    if (!text) said.current = undefined;
    else if (isInSight && key !== said.current) {
      said.current = key;
      say(text);
    }
  }, [text, key, isInSight]);
}
