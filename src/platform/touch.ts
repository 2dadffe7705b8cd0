import type { GestureResponderEvent, ViewProps } from 'react-native';
import type { Touch, TouchWatcher } from './touch.types';
import { readTouchTime } from './touchTime';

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
