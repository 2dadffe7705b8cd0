import { act, renderHook } from '@testing-library/react-native';
import { useCameraPermission } from './useCameraPermission';

let setActive: (isActive: boolean) => void = () => {};
jest.mock('#/platform/appState', () => ({
  onAppActive: (listener: typeof setActive) => {
    setActive = listener;
    return () => {};
  },
}));

const mockRequest = jest.fn();
jest.mock('#/platform/camera', () => ({
  useCameraAccess: () => ({ isAllowed: false, isFound: true, request: mockRequest }),
}));

test('asks at once and on each return to the app, but not on the return from the question itself', async () => {
  let answer = () => {};
  mockRequest.mockImplementation(() => new Promise<void>((resolve) => (answer = resolve)));
  const { result } = renderHook(() => useCameraPermission('back'));
  expect(mockRequest).toHaveBeenCalledTimes(1);

  // The system puts its question over the app, and the user says no.
  const refuse = async () => {
    setActive(false);
    await act(async () => answer());
    setActive(true);
  };
  await refuse();
  expect(mockRequest).toHaveBeenCalledTimes(1);

  // She thinks again and goes to the settings.
  setActive(false);
  setActive(true);
  expect(mockRequest).toHaveBeenCalledTimes(2);
  await refuse();

  // The page's button asks, too.
  void result.current.request();
  await refuse();
  expect(mockRequest).toHaveBeenCalledTimes(3);
});
