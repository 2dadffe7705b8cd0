import { HOLD_MS, type RestingFinger, watchRestingFinger } from '#/navigation';
import type { Touch } from '#/platform/touch.types';

/** How long after a touch its own click may still arrive. */
const CLICK_DELAY_MS = 500;

interface HoldEffects {
  start(downAt: number): void;
  /** Half of the time is over. */
  tick(): void;
  giveUp(): void;
  complete(): void;
}

interface Settings {
  /** What it returns is waited for before any page opens by itself. */
  onHold(): unknown;
  isDisabled: boolean;
}

/**
 * A hold that only lifting the last finger ends. A screen reader or a switch cannot hold: its click starts the two
 * seconds, and another click stops them.
 */
export function createSteadyHold({ start, tick, giveUp, complete }: HoldEffects) {
  const fingers = new Set<string>();
  let rest: RestingFinger | undefined;
  let settings: Settings = { onHold() {}, isDisabled: false };
  let hasHeld = false;
  let leftAt = Number.NEGATIVE_INFINITY;

  function begin(at: number) {
    hasHeld = false;
    start(at);
    rest = watchRestingFinger(at, {
      steps: [[HOLD_MS / 2, tick]],
      onHeld() {
        rest = undefined;
        hasHeld = true;
        complete();
        return settings.onHold();
      },
      onGivenUp() {
        rest = undefined;
        giveUp();
      },
    });
  }

  return {
    configure(next: Settings) {
      settings = next;
    },
    onDown({ id, at }: Touch) {
      // The lifting of an earlier finger is never told when what it touched has gone.
      if (!rest) fingers.clear();
      fingers.add(id);
      if (!rest && !settings.isDisabled) begin(at);
    },
    onMove() {},
    onUp({ id, at }: Touch) {
      if (!fingers.delete(id) || fingers.size > 0) return;
      leftAt = at;
      rest?.leave(at);
    },
    click(at: number) {
      if (fingers.size > 0 || at - leftAt < CLICK_DELAY_MS) return;
      if (rest) rest.leave(at);
      else begin(at);
    },
    /** True for the press that a completed hold ends with. On a phone it is told before the finger's lifting. */
    takePress(at: number) {
      const isTaken = hasHeld || rest?.completesAt(at);
      hasHeld = false;
      return isTaken;
    },
    end: () => rest?.end(),
  };
}
