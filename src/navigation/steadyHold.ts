import type { RefObject } from 'react';
import type { View } from 'react-native';
import type { Touch } from '#/platform/touch.types';
import { type RestingFinger, SAFETY_HOLD_MS, watchRestingFinger } from './restingFinger';

/** How long after a touch its own click may still arrive. */
const CLICK_DELAY_MS = 500;

interface HoldEffects {
  /** `isClick`: no finger rests, a screen reader or a switch has clicked. */
  start(downAt: number, isClick: boolean): void;
  /** Half of the time is over. */
  tick(): void;
  giveUp(): void;
  complete(): void;
}

/** A part of the window. */
interface Area {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

interface Settings {
  onHold(): unknown;
  isDisabled: boolean;
  /** Another click does not stop it. */
  isFirm?: boolean;
  /** Another click has stopped it. */
  onStopped?(): void;
  /** Tells the area that a finger must not leave, if there is one. */
  measure(tell: (area: Area) => void): void;
}

/** Tells where a view is, as `measure` does. */
export const areaOf = (view: RefObject<View | null> | undefined) => (tell: (area: Area) => void) =>
  view?.current?.measure((_x, _y, width, height, left, top) =>
    tell({ left, top, right: left + width, bottom: top + height }),
  );

/** How far a finger may leave the area. */
const ROOM = 16;

const isWithin = ({ x, y }: Touch, { left, top, right, bottom }: Area) =>
  x >= left - ROOM && x <= right + ROOM && y >= top - ROOM && y <= bottom + ROOM;

/**
 * A hold that only lifting the last finger ends, or leaving its area where one is measured. A screen reader or a switch
 * cannot hold: its click starts the two seconds, and another click stops them unless the hold is firm.
 */
export function createSteadyHold({ start, tick, giveUp, complete }: HoldEffects, holdMs = SAFETY_HOLD_MS) {
  const fingers = new Set<string>();
  let rest: RestingFinger | undefined;
  let settings: Settings = { onHold() {}, isDisabled: false, measure() {} };
  let leftAt = Number.NEGATIVE_INFINITY;
  let area: Area | undefined;
  let lastMove: Touch | undefined;

  function begin(at: number, isClick: boolean) {
    start(at, isClick);
    rest = watchRestingFinger(at, {
      holdMs,
      steps: [[holdMs / 2, tick]],
      onHeld() {
        rest = undefined;
        complete();
        return settings.onHold();
      },
      onGivenUp() {
        rest = undefined;
        giveUp();
      },
    });
  }

  function letGoOutside() {
    if (area && lastMove && !isWithin(lastMove, area)) rest?.leave(lastMove.at);
  }

  return {
    configure(next: Settings) {
      settings = next;
    },
    onDown({ id, at }: Touch) {
      // The lifting of an earlier finger is never told when what it touched has gone.
      if (!rest) fingers.clear();
      fingers.add(id);
      if (rest || settings.isDisabled) return;
      area = undefined;
      lastMove = undefined;
      begin(at, false);
      settings.measure((measured) => {
        area = measured;
        letGoOutside();
      });
    },
    onMove(touch: Touch) {
      if (!fingers.has(touch.id)) return;
      lastMove = touch;
      letGoOutside();
    },
    onUp({ id, at }: Touch) {
      if (!fingers.delete(id) || fingers.size > 0) return;
      leftAt = at;
      rest?.leave(at);
    },
    click(at: number) {
      if (fingers.size > 0 || at - leftAt < CLICK_DELAY_MS) return;
      if (!rest) begin(at, true);
      else if (!settings.isFirm) {
        const isTooEarly = !rest.completesAt(at);
        rest.leave(at);
        if (isTooEarly) settings.onStopped?.();
      }
    },
    end: () => rest?.end(),
  };
}
