/*
 * Checks how long a screen stays when it is left while its camera is still working. A real stack
 * navigator holds a form below a camera screen, and leaving can start a stop call of a chosen
 * length on the gate. Fake time then moves to the last millisecond before the expected end, and
 * one further.
 */
import { NavigationContainer, useNavigation } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { newCameraGate, useCameraGate } from './useCameraGate';

// Jest hoists this factory above the imports, so it has to fetch the real hook itself. The gate
// hook then listens to the navigator that the test renders.
jest.mock('#/navigation', () => ({
  useStack: () => ({ navigation: jest.requireActual('@react-navigation/native').useNavigation() }),
}));

jest.mock('#/platform/appState', () => ({ isAppActive: () => true, onAppActive: () => () => {} }));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const Stack = createNativeStackNavigator();

/** A screen with a camera that is told to stop as it is left, which takes it so long. */
function setUp(stopMs: number) {
  const gate = newCameraGate();
  const onLeave = jest.fn(() => {
    if (stopMs) gate.runWhilePresent('stopRecording', () => new Promise((resolve) => setTimeout(resolve, stopMs)));
  });
  function CameraScreen() {
    const { goBack } = useNavigation();
    return <Text onPress={goBack}>{useCameraGate(gate, onLeave) ? 'camera on' : 'camera off'}</Text>;
  }
  render(
    <NavigationContainer initialState={{ routes: [{ name: 'Form' }, { name: 'Camera' }] }}>
      <Stack.Navigator>
        <Stack.Screen name="Form">{() => <Text>form</Text>}</Stack.Screen>
        <Stack.Screen name="Camera" component={CameraScreen} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
  gate.set('ready', true);
  return { gate, onLeave };
}

const isOpen = () => screen.queryByText(/camera/) !== null;
const goBack = () => fireEvent.press(screen.getByText('camera on'));
/**
 * The async form lets promise callbacks run between timers. The held screen is released from a
 * promise, so moving the clock alone would not be enough.
 */
const pass = (ms: number) => act(() => jest.advanceTimersByTimeAsync(ms));

// For 5000 the second press comes at 2500, the screen is still there at 4999, and it is gone at
// 5000.
test.each([
  ['at once when the camera does nothing', 0, 0],
  ['when the camera has finished', 5000, 5000],
  ['after ten seconds when it never finishes', 1e9, 10_000],
])('the screen goes %s', async (_, stopMs, goneAfter) => {
  const { gate, onLeave } = setUp(stopMs);
  expect(gate.isOpen()).toBe(true);
  goBack();
  if (goneAfter > 0) {
    await pass(goneAfter / 2);
    // Pressing again changes nothing.
    goBack();
    await pass(goneAfter / 2 - 1);
    expect(isOpen()).toBe(true);
    expect(gate.isOpen()).toBe(false);
    await pass(1);
  }
  expect(isOpen()).toBe(false);
  expect(screen.getByText('form')).toBeTruthy();
  expect(onLeave).toHaveBeenCalledTimes(1);
});
