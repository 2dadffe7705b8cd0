import { type RestingFinger, SAFETY_HOLD_MS, watchRestingFinger } from '#/navigation';
import type { Touch } from '#/platform/touch.types';
import { touchClock } from '#/platform/touchTime';

/** Times after the finger came down. */
export const BAR_HOLD_FILL_DELAY_MS = 300;
export const BAR_HOLD_TICK_MS = 1000;
/** How far the finger may move along each axis. */
export const BAR_HOLD_SLOP_PX = 12;

/** What shows how long the finger has rested. */
export interface FillEffects {
  /** The fill grows to full in this time. */
  fill(durationMs: number): void;
  /** The fill shrinks back: the hold was given up. */
  drain(): void;
  /** The fill is gone at once: the hold is complete. */
  empty(): void;
}

interface HoldEffects extends FillEffects {
  /** A short vibration: the hold is being counted. */
  tick(): void;
}

/**
 * A finger that rests on the bar for two seconds raises the alarm. The last finger to come down is the one that counts.
 */
export function createPanicHold(effects: HoldEffects) {
  let finger: Touch | null = null;
  let downAt = 0;
  let rest: RestingFinger | undefined;
  let hasSlipped = false;
  let hasRaised = false;

  return {
    down(touch: Touch, raise: () => unknown) {
      rest?.leave(touch.at);
      finger = touch;
      downAt = touch.at;
      hasSlipped = false;
      hasRaised = false;
      rest = watchRestingFinger(touch.at, {
        steps: [
          [BAR_HOLD_FILL_DELAY_MS, () => effects.fill(Math.max(0, touch.at + SAFETY_HOLD_MS - touchClock()))],
          [BAR_HOLD_TICK_MS, effects.tick],
        ],
        onHeld() {
          hasRaised = true;
          effects.empty();
          return raise();
        },
        onGivenUp: effects.drain,
      });
    },
    move({ id, x, y, at }: Touch) {
      if (id !== finger?.id) return;
      if (Math.max(Math.abs(x - finger.x), Math.abs(y - finger.y)) <= BAR_HOLD_SLOP_PX) return;
      hasSlipped = true;
      finger = null;
      rest?.leave(at);
    },
    up({ id, at }: Touch) {
      if (id !== finger?.id) return;
      finger = null;
      rest?.leave(at);
    },
    end: () => rest?.end(),
    /**
     * True when the press that ends at this time must not open a tab: it raises the alarm, or was a long press that
     * slipped. On a phone it is told before the finger's lifting.
     */
    takePress(at: number) {
      const isTaken = hasRaised || rest?.completesAt(at) || (hasSlipped && at - downAt >= BAR_HOLD_TICK_MS);
      hasRaised = false;
      hasSlipped = false;
      return isTaken;
    },
  };
}
