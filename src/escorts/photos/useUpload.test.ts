import { act, renderHook } from '@testing-library/react-native';
import { useUpload } from './useUpload';

test('a page that was opened during an upload shows that it is under way, and then what was added', async () => {
  const first = renderHook(() => useUpload('photo', async () => {}));
  let arrive = () => {};
  const send = () => new Promise<void>((resolve) => (arrive = resolve));
  await act(
    async () =>
      void first.result.current.press(
        () => first.result.current.upload('one', { send }),
        () => {},
      ),
  );
  first.unmount();

  const reload = jest.fn(async () => {});
  const second = renderHook(() => useUpload('photo', reload));
  expect(second.result.current.isBusy).toBe(true);
  expect(reload).not.toHaveBeenCalled();
  await act(async () => arrive());
  expect(second.result.current.isBusy).toBe(false);
  expect(reload).toHaveBeenCalledTimes(1);
});
