import type { GestureResponderEvent, ViewProps } from 'react-native';
import type { Touch, TouchWatcher } from './touch.types';
import { readTouchTime, touchClock } from './touchTime';

/** When a press or a touch really happened, on `touchClock`: its handler may run seconds later. */
export const touchedAt = ({ nativeEvent }: GestureResponderEvent): number => readTouchTime(nativeEvent.timestamp);

const each = (tell: (touch: Touch) => void) => (event: GestureResponderEvent) => {
  const at = touchedAt(event);
  for (const { identifier, pageX, pageY } of event.nativeEvent.changedTouches) {
    tell({ id: String(identifier), x: pageX, y: pageY, at });
  }
};

/** Lets a view watch the fingers on it and on what lies in it, without taking a touch from anybody. */
export const watchTouches = ({ onDown, onMove, onUp }: TouchWatcher): ViewProps => ({
  onTouchStart: each(onDown),
  onTouchMove: each(onMove),
  onTouchEnd: each(onUp),
  onTouchCancel: each(onUp),
});

/** The second tap of a double tap comes so soon after the first one, and so near to it. */
const DOUBLE_TAP_MS = 400;
const DOUBLE_TAP_POINTS = 32;

let lastTap = { at: Number.NEGATIVE_INFINITY, x: 0, y: 0 };
/** Whether the touch that began last is such a second tap. */
let isSecond = false;

/**
 * On the root of the app: the second tap of a double tap presses nothing, since something else may lie under the finger by
 * then. No button is asked whether it takes that touch; but it scrolls, and `watchTouches` tells of it.
 */
export const ignoreSecondTaps: ViewProps = {
  onStartShouldSetResponderCapture(event) {
    const { pageX, pageY } = event.nativeEvent;
    const isNear = Math.hypot(pageX - lastTap.x, pageY - lastTap.y) < DOUBLE_TAP_POINTS;
    isSecond = isNear && touchedAt(event) - lastTap.at < DOUBLE_TAP_MS;
    if (isSecond) event.stopPropagation();
    return false;
  },
  // A touch that scrolls does not end, it is cancelled.
  onTouchEnd(event) {
    const { pageX: x, pageY: y } = event.nativeEvent;
    // Not when the finger left: a busy app hears of that late, and only then changes the page.
    if (!isSecond) lastTap = { at: touchClock(), x, y };
  },
};

/**
 * What the last tap has begun ends only now, and may put another button in its place: an impatient tap there still counts as
 * the second one.
 */
export function prolongTap(): void {
  lastTap = { ...lastTap, at: touchClock() };
}

/** For the phone's own switch, which takes a touch without being asked. It moves back where its change is ignored. */
export const unlessSecondTap =
  (change?: (value: boolean) => void) =>
  (value: boolean): void => {
    // A screen reader or a keyboard may follow later.
    if (!isSecond || touchClock() - lastTap.at > 2 * DOUBLE_TAP_MS) change?.(value);
  };
