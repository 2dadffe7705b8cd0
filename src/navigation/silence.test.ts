import { silence } from './silence';

test('whoever waits for the end of a silence is told of it also when only time has passed', () => {
  jest.useFakeTimers();
  const heard: boolean[] = [];
  const stop = silence.subscribe(() => heard.push(silence.isOn()));
  silence.followOwnAlarm(Date.now() + 60_000);
  jest.advanceTimersByTime(30_000);
  // The alarm is still up.
  silence.followOwnAlarm(Date.now() + 60_000);
  jest.advanceTimersByTime(59_000);
  expect(heard).toEqual([true, true]);
  jest.advanceTimersByTime(1000);
  expect(heard).toEqual([true, true, false]);
  stop();
  jest.useRealTimers();
});
