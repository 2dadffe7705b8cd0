import { touchClock } from '#/platform/touchTime';
import { holds } from './holds';

/** How long a finger has to rest on whatever has consequences. */
export const SAFETY_HOLD_MS = 2000;
/** A busy app runs its timers before the touches that wait. Once it is free, those arrive within this time. */
const TOUCHES_ARRIVE_MS = 50;

export interface RestingFinger {
  /** True if the finger is still down, but a press that ends at this time is to complete the hold. */
  completesAt(at: number): boolean;
  /** The finger has left, or moved too far. Nothing happens if the hold is over already. */
  leave(at: number): void;
  /** What it rested on is gone: nothing follows. */
  end(): void;
}

interface Watch {
  /** How long it has to rest, if not `SAFETY_HOLD_MS`. */
  holdMs?: number;
  /** It has rested for so long. */
  onHeld(): unknown;
  /** The finger has left too early. */
  onGivenUp(): void;
  /** Runs at each of these times while the finger rests, in milliseconds after it came down. */
  steps?: readonly (readonly [ms: number, run: () => void])[];
}

/**
 * Follows a finger that came down at `downAt`. All times are the touches' own, on `touchClock`: a busy app hears of a
 * touch seconds later, and a tap must not become a hold by that, nor a hold a tap.
 */
export function watchRestingFinger(
  downAt: number,
  { holdMs = SAFETY_HOLD_MS, onHeld, onGivenUp, steps = [] }: Watch,
): RestingFinger {
  const letPagesOpen = holds.begin();
  const stops = [...steps, [holdMs, complete] as const].map(([ms, run]) => afterTouches(downAt, ms, run));
  let isOver = false;
  const completesAt = (at: number) => !isOver && at - downAt >= holdMs;
  function end() {
    isOver = true;
    for (const stop of stops) stop();
    letPagesOpen();
  }
  function complete() {
    isOver = true;
    // A raise keeps pages back by itself until its outcome is there.
    onHeld();
    end();
  }
  return {
    completesAt,
    leave(at) {
      if (isOver) return;
      if (completesAt(at)) return complete();
      end();
      onGivenUp();
    },
    end,
  };
}

/**
 * Runs `run` when `ms` have passed since `at`, on `touchClock`. In a busy app it runs later, so that what fingers have done
 * until then is heard first. Returns what calls it off.
 */
export function afterTouches(at: number, ms: number, run: () => void): () => void {
  const left = () => at + ms - touchClock();
  let timer = setTimeout(() => {
    timer = setTimeout(run, Math.max(TOUCHES_ARRIVE_MS, left()));
  }, left() - TOUCHES_ARRIVE_MS);
  return () => clearTimeout(timer);
}
