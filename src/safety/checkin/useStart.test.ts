jest.mock('@react-navigation/native', () => {
  const { useEffect } = jest.requireActual('react');
  return { useFocusEffect: (effect: () => void) => useEffect(effect, [effect]), useIsFocused: () => true };
});
jest.mock('#/navigation', () => jest.requireActual('#/navigation/holds'));
jest.mock('#/api/AuthProvider', () => ({ useAuth: () => ({ token: 'token' }) }));
jest.mock('../circle/client', () => ({ getCircle: async () => [{ reachable: true }] }));
jest.mock('../records', () => ({ ...jest.requireActual('../records'), getDrillDone: async () => true }));
jest.mock('../useLeave', () => ({ useLeave: () => ({ giveWayTo: () => {} }) }));
const mockStart = jest.fn();
jest.mock('#/api/client', () => ({
  ...jest.requireActual('#/api/client'),
  apiRequest: (_: string, { method }: { method?: string }) => (method ? mockStart() : { session: null }),
}));

import { act, renderHook } from '@testing-library/react-native';
import { useStart } from './useStart';

const MINUTE = 60_000;
const STARTED = { id: 'c', state: 'running', due_at: '2027-03-01T13:00:00Z', now: '2027-03-01T12:15:00Z' };

async function openPage() {
  const page = renderHook(useStart);
  await act(async () => {});
  return page;
}

async function fillIn() {
  const { result, unmount } = await openPage();
  act(() => result.current.setWho('Terrence'));
  act(() => result.current.setWhere('4 Quay Street'));
  act(() => result.current.choosePreset(30));
  return { result, unmount };
}

afterEach(() => jest.useRealTimers());

test('who, where and how long outlive the page, but not the visit that they are about', async () => {
  jest.useFakeTimers();
  (await fillIn()).unmount();
  jest.setSystemTime(Date.now() + 20 * MINUTE);
  const second = await openPage();
  expect(second.result.current).toMatchObject({ who: 'Terrence', where: '4 Quay Street', minutes: 30 });
  second.unmount();
  jest.setSystemTime(Date.now() + 20 * MINUTE);
  expect((await openPage()).result.current).toMatchObject({ who: '', where: '', minutes: 60 });
});

test('the form is empty again after a start, and keeps everything after a failed one', async () => {
  const { result } = await fillIn();
  mockStart.mockRejectedValueOnce(new Error());
  await act(result.current.begin);
  expect(result.current).toMatchObject({ who: 'Terrence', minutes: 30, hasFailed: true });
  mockStart.mockResolvedValueOnce(STARTED);
  await act(result.current.begin);
  expect(result.current).toMatchObject({ who: '', minutes: 60 });
});
