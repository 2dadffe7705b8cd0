jest.mock('@expo/vector-icons/Ionicons', () => 'Ionicons');
jest.mock('#/navigation', () => ({ useSecureScreen: () => {}, useStack: () => ({}) }));
jest.mock('#/api/AuthProvider', () => ({ useAuth: () => ({ token: 'token' }) }));
jest.mock('#/api/client', () => ({ apiRequest: jest.fn(), isSessionOver: (token: string) => token !== 'token' }));
jest.mock('../useParams', () => ({ useParams: jest.fn() }));

import { act, render, screen } from '@testing-library/react-native';
import { apiRequest } from '#/api/client';
import { useParams } from '../useParams';
import { getCurrentCheckin } from './client';
import { NineNineNineScreen } from './NineNineNineScreen';

const answer = (address: string | null) =>
  jest.mocked(apiRequest).mockResolvedValue({
    session: address && { id: 'c', address, due_at: '2027-03-01T13:00:00Z', now: '2027-03-01T12:15:00Z' },
  } as never);

async function readOut() {
  render(<NineNineNineScreen />);
  await act(async () => {});
  const address = screen.queryByText(/Street/)?.props.children ?? null;
  screen.unmount();
  return address;
}

beforeEach(() => jest.mocked(useParams).mockReturnValue(undefined));

test.each([
  ['her own check-in', undefined, 'Own Street'],
  ['the colleague', { address: 'Quay Street' }, 'Quay Street'],
  // A helper who read out her own address would send the police to the wrong place.
  ['nowhere, when the colleague gave none', { address: '' }, null],
])('sends the police to %s', async (_, params, address) => {
  jest.mocked(useParams).mockReturnValue(params);
  answer('Own Street');
  expect(await readOut()).toBe(address);
});

test('without a connection the address is the one that was read last, for as long as there is a check-in', async () => {
  answer('Own Street');
  await getCurrentCheckin('token');
  jest.mocked(apiRequest).mockRejectedValue(new Error('offline'));
  expect(await readOut()).toBe('Own Street');
  answer(null);
  await getCurrentCheckin('token');
  // Comes after its user has signed out.
  answer('A stranger’s Street');
  await getCurrentCheckin('earlier token');
  jest.mocked(apiRequest).mockRejectedValue(new Error('offline'));
  expect(await readOut()).toBe(null);
});
