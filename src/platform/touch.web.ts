import type { GestureResponderEvent, PointerEvent, ViewProps } from 'react-native';
import type { Touch, TouchWatcher } from './touch.types';
import { readTouchTime } from './touchTime';

/** When a press or a touch really happened, on `touchClock`: its handler may run seconds later. */
export function touchedAt({ nativeEvent }: Pick<GestureResponderEvent, 'nativeEvent'>): number {
  // A press comes as the browser's own event, a touch in the toolkit's form.
  const { timeStamp, timestamp }: { timeStamp?: number; timestamp?: number } = nativeEvent;
  return readTouchTime(timeStamp ?? timestamp);
}

const tellOf =
  (tell: (touch: Touch) => void) =>
  ({ nativeEvent }: PointerEvent) =>
    tell({
      id: String(nativeEvent.pointerId),
      x: nativeEvent.pageX,
      y: nativeEvent.pageY,
      at: readTouchTime((nativeEvent as { timeStamp?: number }).timeStamp),
    });

/** A mouse button held down counts as a finger. */
export const watchTouches = ({ onDown, onMove, onUp }: TouchWatcher): ViewProps => ({
  onPointerDown: tellOf(onDown),
  onPointerMove: tellOf(onMove),
  onPointerUp: tellOf(onUp),
  onPointerCancel: tellOf(onUp),
  onPointerLeave: tellOf(onUp),
});

// A press is a click here, and the browser counts those that follow each other on one spot.
document.addEventListener(
  'click',
  (event) => {
    if (event.detail < 2) return;
    event.stopPropagation();
    event.preventDefault();
  },
  true,
);
export const ignoreSecondTaps = {};
export const prolongTap = (): void => {};
export const unlessSecondTap = (change?: (value: boolean) => void) => change;
