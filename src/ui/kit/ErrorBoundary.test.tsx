import { fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { errorReporting } from '#/platform/errorReporting';
import * as splash from '#/platform/splash';
import { ErrorBoundary } from './ErrorBoundary';

test('a failure while drawing is reported, and the way back draws the app afresh', () => {
  jest.spyOn(console, 'error').mockImplementation(() => {});
  const report = jest.spyOn(errorReporting, 'exception');
  const hideSplash = jest.spyOn(splash, 'hideSplash');
  const failure = new Error('broken');
  let isBroken = true;
  const App = () => {
    if (isBroken) throw failure;
    return <Text>the app</Text>;
  };
  render(
    <ErrorBoundary>
      <App />
    </ErrorBoundary>,
  );
  const retry = () => fireEvent.press(screen.getByRole('button', { name: 'Try again' }));
  expect(report).toHaveBeenCalledTimes(1);
  expect(report).toHaveBeenCalledWith(failure, expect.anything());
  expect(hideSplash).toHaveBeenCalled();
  retry();
  expect(report).toHaveBeenCalledTimes(2);
  isBroken = false;
  retry();
  expect(screen.getByText('the app')).toBeTruthy();
});

test('what fails again after it was drawn anew can be left', () => {
  jest.spyOn(console, 'error').mockImplementation(() => {});
  const leave = jest.fn();
  const Page = () => {
    throw new Error('broken');
  };
  render(
    <ErrorBoundary onFailedAgain={leave}>
      <Page />
    </ErrorBoundary>,
  );
  const retry = () => fireEvent.press(screen.getByRole('button', { name: 'Try again' }));
  retry();
  expect(leave).not.toHaveBeenCalled();
  retry();
  expect(leave).toHaveBeenCalledTimes(1);
});
