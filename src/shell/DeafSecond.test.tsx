import { act, render, screen } from '@testing-library/react-native';
import { deafSecond } from '#/navigation';
import { DeafSecond } from './DeafSecond';

const wait = (ms: number) => act(() => jest.advanceTimersByTime(ms));
const isDeaf = () => screen.toJSON() !== null;

test('touches are taken for a second after each thing that has come', () => {
  jest.useFakeTimers();
  render(<DeafSecond hasRaisingFoot={false} />);
  expect(isDeaf()).toBe(false);
  act(deafSecond.begin);
  wait(900);
  act(deafSecond.begin);
  wait(950);
  expect(isDeaf()).toBe(true);
  wait(100);
  expect(isDeaf()).toBe(false);
  jest.useRealTimers();
});
