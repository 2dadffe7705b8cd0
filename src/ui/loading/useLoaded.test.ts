import { act, renderHook } from '@testing-library/react-native';
import { useLoaded } from './useLoaded';

jest.mock('#/api/AuthProvider', () => ({ useAuth: () => ({ token: 'token' }) }));
jest.mock('@react-navigation/native', () => ({
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
}));

test('a loader that is a new function at each drawing loads once for each input', async () => {
  const asked: string[] = [];
  const { result, rerender } = renderHook(
    ({ id }: { id: string }) =>
      useLoaded(async (_, wanted) => {
        asked.push(wanted);
        return `report ${wanted}`;
      }, id),
    { initialProps: { id: 'a' } },
  );
  await act(async () => {});
  rerender({ id: 'a' });
  await act(async () => {});
  expect(asked).toEqual(['a']);
  rerender({ id: 'b' });
  expect(result.current.value).toBeUndefined();
  await act(async () => {});
  expect(asked).toEqual(['a', 'b']);
  expect(result.current.value).toBe('report b');
});
