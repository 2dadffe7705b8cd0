import type { PointerEvent, ViewProps } from 'react-native';
import type { Touch, TouchWatcher } from './touch.types';

const tellOf =
  (tell: (touch: Touch) => void) =>
  ({ nativeEvent: { pointerId, pageX, pageY } }: PointerEvent) =>
    tell({ id: String(pointerId), x: pageX, y: pageY });

/** A mouse button held down counts as a finger. */
export const watchTouches = ({ onDown, onMove, onUp }: TouchWatcher): ViewProps => ({
  onPointerDown: tellOf(onDown),
  onPointerMove: tellOf(onMove),
  onPointerUp: tellOf(onUp),
  onPointerCancel: tellOf(onUp),
  onPointerLeave: tellOf(onUp),
});
