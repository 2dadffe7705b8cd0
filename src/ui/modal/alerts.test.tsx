import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Alert, Animated, Text } from 'react-native';

let mockPressBack = () => false as boolean;
jest.mock('#/platform/backButton', () => ({
  onTopmostBackPress(handler: () => boolean) {
    mockPressBack = handler;
    return () => {
      mockPressBack = () => false;
    };
  },
}));

import { leaveSession } from '#/api/sessionLeft';
import { installSecureAlert, SecureAlertHost, SecureModal, SecureModalHost, useLayersWait } from './index';

beforeAll(installSecureAlert);

const show = (sheet?: string) =>
  render(
    <SecureModalHost>
      <SecureAlertHost />
      <SecureModal visible={sheet !== undefined}>
        <Text>{sheet}</Text>
      </SecureModal>
    </SecureModalHost>,
  );
const raise = (...alert: Parameters<typeof Alert.alert>) => act(() => Alert.alert(...alert));
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
const titles = () => ['first', 'second', 'third'].filter((title) => screen.queryByText(title));

test('alerts show one at a time, in their order, also those raised before anything was drawn', () => {
  Alert.alert('first', undefined, [{ text: 'More', onPress: () => Alert.alert('third') }]);
  Alert.alert('second', 'with a message', []);
  show();
  expect(titles()).toEqual(['first']);
  press('More');
  expect(titles()).toEqual(['second']);
  press('OK');
  expect(titles()).toEqual(['third']);
  press('OK');
  expect(titles()).toEqual([]);
});

test('a button that is pressed again asks once, and the question can be asked again after its answer', () => {
  show();
  const ask = () => raise('first', undefined, [{ text: 'Cancel' }, { text: 'Delete' }]);
  ask();
  ask();
  press('Cancel');
  expect(titles()).toEqual([]);
  ask();
  expect(titles()).toEqual(['first']);
  press('Delete');
});

test('a question ends with its session, a piece of news stays', async () => {
  show();
  raise('first', undefined, [{ text: 'Cancel' }, { text: 'Delete' }]);
  raise('second');
  await act(leaveSession);
  expect(titles()).toEqual(['second']);
  press('OK');
});

test('an alert that is raised in the moment when the one before has faded out is shown', () => {
  const fades: ((result: { finished: boolean }) => void)[] = [];
  const timing = jest.spyOn(Animated, 'timing').mockReturnValue({
    start: (onEnd: (typeof fades)[number]) => void fades.push(onEnd),
    stop() {},
  } as unknown as Animated.CompositeAnimation);
  show();
  raise('first');
  press('OK');
  const end = fades.at(-1);
  raise('second');
  act(() => end?.({ finished: true }));
  expect(titles()).toEqual(['second']);
  press('OK');
  timing.mockRestore();
});

test('the back button closes what may be closed, without pressing a button, and never goes further', () => {
  const pressed = jest.fn();
  const dismissed = jest.fn();
  show();
  raise('first', undefined, [{ text: 'Cancel', style: 'cancel', onPress: pressed }], { onDismiss: dismissed });
  act(() => expect(mockPressBack()).toBe(true));
  expect(titles()).toEqual([]);
  expect([pressed.mock.calls.length, dismissed.mock.calls.length]).toEqual([0, 1]);

  raise('second', undefined, undefined, { cancelable: false });
  act(() => expect(mockPressBack()).toBe(true));
  expect(titles()).toEqual(['second']);
  press('OK');
});

test('an alert stays above a sheet that opens later', () => {
  const { rerender } = show();
  raise('first');
  rerender(
    <SecureModalHost>
      <SecureAlertHost />
      <SecureModal visible>
        <Text>sheet</Text>
      </SecureModal>
    </SecureModalHost>,
  );
  act(() => void mockPressBack());
  expect(titles()).toEqual([]);
  expect(screen.getByText('sheet')).toBeTruthy();
});

test('behind the app lock an alert waits, out of reach of the back button', () => {
  const App = ({ isLocked }: { isLocked: boolean }) => {
    useLayersWait(isLocked);
    return <SecureAlertHost />;
  };
  const app = (isLocked: boolean) => (
    <SecureModalHost>
      <App isLocked={isLocked} />
    </SecureModalHost>
  );
  const { rerender } = render(app(true));
  raise('first');
  expect(titles()).toEqual([]);
  act(() => expect(mockPressBack()).toBe(false));
  rerender(app(false));
  expect(titles()).toEqual(['first']);
  press('OK');
});
