import { useEffect, useState } from 'react';
import { startCounting } from '#/platform/elapsed';
import { untilNextFigure } from './rules';

/**
 * Counts down by the back end's clock, whatever the phone's own says. `share` is how much is left of the time there was
 * when the record was read.
 */
export function useTimeLeft(dueAt: string, serverNow: string) {
  const due = Date.parse(dueAt);
  const total = Math.max(1, due - Date.parse(serverNow));
  const [now] = useState(() => {
    const elapsed = startCounting();
    return () => Date.parse(serverNow) + elapsed();
  });
  const [left, setLeft] = useState(() => Math.max(0, due - Date.parse(serverNow)));

  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const tick = () => {
      const rest = Math.max(0, due - now());
      setLeft(rest);
      if (rest > 0) timer = setTimeout(tick, untilNextFigure(rest));
    };
    tick();
    return () => clearTimeout(timer);
  }, [due, now]);

  return { left, share: Math.min(1, left / total) };
}
