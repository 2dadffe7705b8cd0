import type { GestureResponderEvent } from 'react-native';
import { ignoreSecondTaps, prolongTap, unlessSecondTap } from './touch';

const now = jest.spyOn(performance, 'now');

/** Taps on a button, and on a switch: whether each of them takes it. */
function tap(at: number, x: number, heardAt = at) {
  now.mockReturnValue(heardAt);
  const stopPropagation = jest.fn();
  const event = { nativeEvent: { timestamp: at, pageX: x, pageY: 0 }, stopPropagation };
  ignoreSecondTaps.onStartShouldSetResponderCapture?.(event as unknown as GestureResponderEvent);
  ignoreSecondTaps.onTouchEnd?.(event as unknown as GestureResponderEvent);
  const change = jest.fn();
  unlessSecondTap(change)(true);
  return [stopPropagation.mock.calls.length === 0, change.mock.calls.length === 1];
}
const pressed = [true, true];
const ignored = [false, false];

test('of taps that follow each other quickly on one spot, only the first one presses', () => {
  expect([tap(1000, 100), tap(1200, 110), tap(1390, 100)]).toEqual([pressed, ignored, ignored]);
  expect([tap(1500, 100), tap(1700, 160), tap(2100, 160)]).toEqual([pressed, pressed, pressed]);
});

test('a second tap is ignored right after a busy app has heard of the first one', () => {
  expect([tap(5000, 100, 6000), tap(5700, 100, 6100), tap(6500, 100)]).toEqual([pressed, ignored, pressed]);
});

test('a tap right after a late answer still counts as the second one', () => {
  tap(10_000, 100);
  now.mockReturnValue(13_000);
  prolongTap();
  expect([tap(13_300, 100), tap(13_500, 100)]).toEqual([ignored, pressed]);
});

test('after an ignored tap, a screen reader still moves a switch', () => {
  tap(20_000, 100);
  tap(20_200, 100);
  now.mockReturnValue(21_000);
  const change = jest.fn();
  unlessSecondTap(change)(true);
  expect(change).toHaveBeenCalledWith(true);
});
