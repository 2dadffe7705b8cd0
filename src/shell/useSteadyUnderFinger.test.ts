import { act, renderHook } from '@testing-library/react-native';
import { watchRestingFinger } from '#/navigation';
import { touchClock } from '#/platform/touchTime';
import { useSteadyUnderFinger } from './useSteadyUnderFinger';

/** How late a busy app runs the timers of a hold. */
const LATE_MS = 50;

test('a lock that comes up as the finger comes down waits until the hold is complete, and no longer', () => {
  jest.useFakeTimers();
  const { rerender, result } = renderHook(useSteadyUnderFinger, { initialProps: 'bar' });
  let shownWhenHeld: unknown;
  const onHeld = () => {
    shownWhenHeld = result.current;
    // The next hold begins at once.
    watchRestingFinger(touchClock(), { onHeld() {}, onGivenUp() {} });
  };
  act(() => void watchRestingFinger(touchClock() + LATE_MS, { onHeld, onGivenUp() {} }));
  rerender('lock');
  for (let passed = 0; passed < 2200; passed += 10) act(() => jest.advanceTimersByTime(10));
  expect([shownWhenHeld, result.current]).toEqual(['bar', 'lock']);
  jest.useRealTimers();
});
