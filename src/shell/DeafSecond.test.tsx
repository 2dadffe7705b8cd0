import { act, render, screen } from '@testing-library/react-native';
import { BackHandler } from 'react-native';
import { deafSecond } from '#/navigation';
import { DeafSecond } from './DeafSecond';

const wait = (ms: number) => act(() => jest.advanceTimersByTime(ms));
const isDeaf = () => screen.toJSON() !== null;

test('touches and the back button are taken for a second after each thing that has come', () => {
  jest.useFakeTimers();
  const back = jest.spyOn(BackHandler, 'addEventListener');
  render(<DeafSecond hasRaisingFoot={false} />);
  expect(isDeaf()).toBe(false);
  act(deafSecond.begin);
  const takesBack = () => back.mock.lastCall?.[1]({} as never);
  wait(900);
  act(deafSecond.begin);
  wait(950);
  expect([isDeaf(), takesBack()]).toEqual([true, true]);
  wait(100);
  expect([isDeaf(), takesBack()]).toEqual([false, false]);
  jest.useRealTimers();
});
