export const MAX_PHOTO_ZOOM = 5;
const DOUBLE_TAP_MS = 280;
/** Released below this scale, the photo returns to its full view. */
const NEARLY_ONE = 1.02;

interface Finger {
  x: number;
  y: number;
}

export interface Placement {
  scale: number;
  x: number;
  y: number;
}

const RESTING: Placement = { scale: 1, x: 0, y: 0 };

/** Pinching and moving a photo. `place` draws it; with `isReset` it returns to its full view, animated. */
export function createZoom(place: (to: Placement, isReset: boolean) => void, now: () => number = Date.now) {
  let placement = RESTING;
  let pinch: { distance: number; scale: number } | null = null;
  let pan: { x: number; y: number } | null = null;
  let lastTouch = 0;
  let isTouched = false;

  function show(next: Placement, isReset = false) {
    placement = next;
    place(next, isReset);
  }

  return {
    down() {
      const time = now();
      // The second finger of a pinch is no second tap.
      if (!isTouched && time - lastTouch < DOUBLE_TAP_MS && placement.scale > 1) show(RESTING, true);
      isTouched = true;
      lastTouch = time;
      pinch = null;
      pan = null;
    },
    /** `dx` and `dy`: how far the gesture has come since it began. */
    move(fingers: readonly Finger[], dx: number, dy: number) {
      const [one, other] = fingers;
      if (fingers.length === 2 && one && other) {
        const distance = Math.hypot(one.x - other.x, one.y - other.y);
        if (!pinch) {
          pinch = { distance: Math.max(distance, 1), scale: placement.scale };
          return;
        }
        const scale = Math.min(MAX_PHOTO_ZOOM, Math.max(1, (pinch.scale * distance) / pinch.distance));
        show({ ...placement, scale });
      } else if (fingers.length === 1 && placement.scale > 1) {
        pan ??= { x: placement.x - dx, y: placement.y - dy };
        show({ ...placement, x: pan.x + dx, y: pan.y + dy });
      }
    },
    up() {
      isTouched = false;
      pinch = null;
      pan = null;
      if (placement.scale <= NEARLY_ONE) show(RESTING, true);
    },
  };
}
