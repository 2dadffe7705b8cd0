// Renders the face check screen over a plain store in place of the real capture, patches that
// store step by step, and compares everything announced to screen readers with one list. Camera,
// navigation and page frame are replaced by stubs, so the state alone drives what is said.
jest.mock('@expo/vector-icons/Ionicons', () => 'Ionicons');
jest.mock('@react-navigation/native', () => ({ useRoute: () => ({ params: { step: 1, total: 2 } }) }));
jest.mock('#/navigation', () => ({ useSecureScreen: () => {}, useStack: () => ({ goBack() {} }) }));
jest.mock('#/platform/camera', () => ({ VideoCameraView: 'VideoCameraView' }));
jest.mock('./CapturePage', () => ({ CapturePage: ({ children }: { children: React.ReactNode }) => children }));
jest.mock('./useCameraGate', () => ({ newCameraGate: () => ({}), useCameraGate: () => true }));
// The factory runs before this file's own variables exist, so it loads createStore itself. It also
// exports the store, which the test fetches with requireMock to patch the very state the screen
// shows.
jest.mock('./livenessCapture', () => {
  const { createStore } = jest.requireActual('#/base/store');
  const store = createStore({
    phase: 'align',
    isCameraReady: true,
    isFaceFound: false,
    turn: 0,
    progress: 0,
    isRetrying: false,
  });
  return { store, createLivenessCapture: () => ({ ...store, challenge: ['left', 'up', 'left'], close() {} }) };
});

import { act, render } from '@testing-library/react-native';
import { AccessibilityInfo } from 'react-native';
import { LivenessCaptureScreen } from './LivenessCaptureScreen';

const { store } = jest.requireMock('./livenessCapture');

test('the face check says what to do: each turn once, and again when it starts over', async () => {
  jest.useFakeTimers();
  render(<LivenessCaptureScreen />);
  // Lets the screen's effects and timers finish before the next change; otherwise announcements of
  // two steps could run together.
  const wait = () => act(() => jest.advanceTimersByTimeAsync(700));
  await wait();
  for (const change of [
    { isFaceFound: true },
    { phase: 'turns' },
    { progress: 0.5 },
    { turn: 1 },
    { isRetrying: true },
    { isRetrying: false },
    { turn: 2 },
    { phase: 'saving' },
  ]) {
    act(() => store.patch(change));
    await wait();
  }
  expect(jest.mocked(AccessibilityInfo.announceForAccessibility).mock.calls.flat()).toEqual([
    'Looking for your face',
    'Face found',
    'Turn your head slowly to the left',
    'Tilt your head slowly up',
    'Tilt your head slowly up',
    "Let's try that again",
    'Turn your head slowly to the left',
    'Face check done',
  ]);
  jest.useRealTimers();
});
