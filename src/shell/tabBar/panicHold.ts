import { type Hold, holds } from '#/navigation';
import type { Touch } from '#/platform/touch.types';

/** Times after the finger came down. */
export const BAR_HOLD_FILL_DELAY_MS = 300;
export const BAR_HOLD_TICK_MS = 1000;
export const BAR_HOLD_RAISE_MS = 2000;
/** How far the finger may move along each axis. */
export const BAR_HOLD_SLOP_PX = 12;

interface HoldEffects {
  /** The fill grows to full in this time. */
  fill(durationMs: number): void;
  /** The fill shrinks back: the hold was given up. */
  drain(): void;
  /** The fill is gone at once: the hold is complete. */
  empty(): void;
  /** A short vibration: the hold is being counted. */
  tick(): void;
}

/**
 * A finger that rests on the bar for two seconds raises the alarm. The last finger to come down is the one that counts.
 */
export function createPanicHold(effects: HoldEffects) {
  let finger: Touch | null = null;
  let timers: ReturnType<typeof setTimeout>[] = [];
  let hold: Hold | undefined;
  let downAt = 0;
  let hasSlipped = false;
  let hasRaised = false;

  function end() {
    for (const timer of timers) clearTimeout(timer);
    timers = [];
    finger = null;
    hold?.cancel();
  }

  function cancel() {
    end();
    effects.drain();
  }

  return {
    down(touch: Touch, raise: () => unknown) {
      if (finger) cancel();
      finger = touch;
      hold = holds.begin();
      downAt = Date.now();
      hasSlipped = false;
      hasRaised = false;
      timers = [
        setTimeout(() => effects.fill(BAR_HOLD_RAISE_MS - BAR_HOLD_FILL_DELAY_MS), BAR_HOLD_FILL_DELAY_MS),
        setTimeout(() => effects.tick(), BAR_HOLD_TICK_MS),
        setTimeout(() => {
          hasRaised = true;
          effects.empty();
          hold?.complete(raise());
          end();
        }, BAR_HOLD_RAISE_MS),
      ];
    },
    move({ id, x, y }: Touch) {
      if (id !== finger?.id) return;
      if (Math.max(Math.abs(x - finger.x), Math.abs(y - finger.y)) <= BAR_HOLD_SLOP_PX) return;
      hasSlipped = true;
      cancel();
    },
    up({ id }: Touch) {
      if (id === finger?.id) cancel();
    },
    end,
    /**
     * True when the press that ends now must not open a tab: it has raised the alarm, or was a long press that slipped.
     */
    takePress() {
      const isLong = Date.now() - downAt >= BAR_HOLD_TICK_MS;
      const isTaken = hasRaised || (hasSlipped && isLong);
      hasRaised = false;
      hasSlipped = false;
      return isTaken;
    },
  };
}
