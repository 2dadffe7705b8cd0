import { act, render, screen } from '@testing-library/react-native';
import { Dimensions } from 'react-native';
import { CountdownRing } from './CountdownRing';

const MINUTE = 60_000;
const NOON = Date.parse('2027-03-01T12:00:00Z');
const at = (minutes: number) => new Date(NOON + minutes * MINUTE).toISOString();
const wait = (ms: number) => act(() => jest.advanceTimersByTime(ms));

afterEach(() => jest.useRealTimers());

test.each([-600, 0, 10])('counts by the back end’s clock on a phone that is %i minutes off', (minutesOff) => {
  jest.useFakeTimers({ now: NOON + minutesOff * MINUTE });
  render(<CountdownRing dueAt={at(30)} serverNow={at(0)} />);
  screen.getByText('30:00');
  wait(10 * MINUTE);
  screen.getByText(/^(20:00|19:59)$/);

  // More time shows at once.
  screen.rerender(<CountdownRing dueAt={at(45)} serverNow={at(10)} />);
  screen.getByText(/^(35:00|34:59)$/);
  wait(60 * MINUTE);
  screen.getByText('0:00');
});

test('skips no second', () => {
  jest.useFakeTimers({ now: NOON });
  render(<CountdownRing dueAt={at(1)} serverNow={at(0)} />);
  wait(500);
  for (let left = 59; left > 0; left -= 1) {
    screen.getByText(`0:${String(left).padStart(2, '0')}`);
    wait(1000);
  }
});

test('a record read after its end shows nothing left', () => {
  render(<CountdownRing dueAt={at(0)} serverNow={at(3)} />);
  screen.getByText('0:00');
});

test('a clock that is set back while the page is open adds no time', () => {
  jest.useFakeTimers({ now: NOON });
  render(<CountdownRing dueAt={at(30)} serverNow={at(0)} />);
  wait(10 * MINUTE);
  jest.setSystemTime(NOON - 60 * MINUTE);
  wait(1000);
  screen.getByText('19:59');
});

test.each([
  [208, 1, 54.08, true],
  [208, 2, 56, true],
  [100, 1.3, 36.4, false],
  [40, 1, 28, false],
])('in %i points of height and with letters of %f the figure has %f points; a ring around it: %s', (...row) => {
  const [size, fontScale, fontSize, hasRing] = row;
  jest.useFakeTimers({ now: NOON });
  jest.spyOn(Dimensions, 'get').mockReturnValue({ width: 360, height: 640, scale: 2, fontScale });
  render(<CountdownRing dueAt={at(30)} serverNow={at(0)} size={size} />);
  expect(screen.getByText('30:00')).toHaveStyle({ fontSize });
  expect(screen.queryByText('left') !== null).toBe(hasRing);
});
