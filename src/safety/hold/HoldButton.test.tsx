jest.mock('#/platform/feedback', () => ({ vibrate: jest.fn() }));
jest.mock('#/platform/screenReader', () => ({ say: jest.fn() }));

import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { vibrate } from '#/platform/feedback';
import { say } from '#/platform/screenReader';
import { HoldButton } from './HoldButton';

const onHold = jest.fn();
const button = () => screen.getByRole('button', { name: 'Hold' });
const finger = { nativeEvent: { changedTouches: [{ identifier: 1, pageX: 0, pageY: 0 }] } };
const wait = (ms: number) => act(() => jest.advanceTimersByTime(ms));
const pulses = () => jest.mocked(vibrate).mock.calls.flat();

beforeEach(() => {
  jest.clearAllMocks();
  jest.useFakeTimers();
  render(<HoldButton label="Hold" onHold={onHold} />);
});
afterEach(() => jest.useRealTimers());

test('released at 1.9 seconds nothing happens, and the next hold takes its full time', () => {
  fireEvent(button(), 'touchStart', finger);
  screen.getByText('Keep holding');
  wait(1900);
  fireEvent(button(), 'touchEnd', finger);
  fireEvent(button(), 'touchStart', finger);
  wait(1999);
  expect(onHold).not.toHaveBeenCalled();
  wait(1);
  expect(onHold).toHaveBeenCalledTimes(1);
});

test('a finger that stays down completes one hold', () => {
  fireEvent(button(), 'touchStart', finger);
  wait(6000);
  screen.getByText('Hold');
  fireEvent(button(), 'touchEnd', finger);
  fireEvent.press(button(), finger);
  wait(6000);
  expect(onHold).toHaveBeenCalledTimes(1);
  expect(pulses()).toEqual([20, 40]);
});

test('nothing follows from a page that has gone', () => {
  fireEvent(button(), 'touchStart', finger);
  wait(500);
  screen.unmount();
  wait(3000);
  expect(pulses()).toEqual([]);
  expect(onHold).not.toHaveBeenCalled();
});

test('the click of a screen reader starts the same two seconds, and another one stops them: both are said', () => {
  screen.rerender(<HoldButton label="Hold" onHold={onHold} ends="The alarm is still active." />);
  fireEvent.press(button(), finger);
  wait(1900);
  fireEvent.press(button(), finger);
  wait(3000);
  expect(onHold).not.toHaveBeenCalled();
  expect(jest.mocked(say).mock.calls.flat()).toEqual(['Keep holding', 'The alarm is still active.']);
  fireEvent.press(button(), finger);
  wait(2000);
  expect(onHold).toHaveBeenCalledTimes(1);
  expect(jest.mocked(say).mock.lastCall).toEqual(['Keep holding']);
});

test('another click does not stop what raises an alarm or starts a check-in', () => {
  fireEvent.press(button(), finger);
  wait(1000);
  fireEvent.press(button(), finger);
  wait(1000);
  expect(onHold).toHaveBeenCalledTimes(1);
});

test('where a page teaches the hold, a click is not enough: an action stands for it', () => {
  screen.rerender(<HoldButton label="Hold" action="Raise the alarm now" onHold={onHold} />);
  fireEvent.press(button(), finger);
  wait(3000);
  expect(onHold).not.toHaveBeenCalled();
  fireEvent(button(), 'accessibilityAction', { nativeEvent: { actionName: 'hold' } });
  expect(onHold).toHaveBeenCalledTimes(1);
});
