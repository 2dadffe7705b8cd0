jest.mock('@expo/vector-icons/Ionicons', () => 'Ionicons');
jest.mock('#/navigation', () => ({ useSecureScreen: () => {}, useStack: () => ({}) }));
jest.mock('#/api/AuthProvider', () => ({ useAuth: () => ({ token: 'token' }) }));
jest.mock('../useParams', () => ({ useParams: jest.fn() }));
jest.mock('./client');

import { act, render, screen } from '@testing-library/react-native';
import { useParams } from '../useParams';
import { type CheckinSession, getCurrentCheckin } from './client';
import { NineNineNineScreen } from './NineNineNineScreen';

test.each([
  ['her own check-in', undefined, 'Own Street'],
  ['the colleague', { address: 'Quay Street' }, 'Quay Street'],
  // A helper who read out her own address would send the police to the wrong place.
  ['nowhere, when the colleague gave none', { address: '' }, null],
])('sends the police to %s', async (_, params, address) => {
  jest.mocked(useParams).mockReturnValue(params);
  jest.mocked(getCurrentCheckin).mockResolvedValue({ address: 'Own Street' } as CheckinSession);
  render(<NineNineNineScreen />);
  await act(async () => {});
  expect(screen.queryByText(/Street/)?.props.children ?? null).toBe(address);
});
