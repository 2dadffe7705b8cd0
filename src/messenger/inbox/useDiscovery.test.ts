import { act, renderHook } from '@testing-library/react-native';
import { ApiError } from '#/api/http';
import { rest } from '../core/rest';
import { useDiscovery } from './useDiscovery';

jest.mock('../chat/AuthProvider', () => ({ useAuth: () => ({ session: { session: 'token', userId: 'me' } }) }));

const answer = (status: number, isFromBackEnd = true) =>
  new ApiError(status, `/messages -> ${status}`, undefined, undefined, isFromBackEnd);

test.each([
  ['the back end knows nobody', answer(404), 'notfound', 'codeinvalid'],
  ['a gateway answers in its place', answer(404, false), 'error', 'error'],
  ['the line is dead', new ApiError(0, 'no answer'), 'error', 'error'],
  ['it has been asked too often', answer(429), 'ratelimited', 'ratelimited'],
])('when %s, the page claims no more', async (_, error, ofHandle, ofCode) => {
  jest.spyOn(rest, 'resolveUsername').mockRejectedValue(error);
  jest.spyOn(rest, 'redeemShareCode').mockRejectedValue(error);
  const { result } = renderHook(useDiscovery);
  act(() => result.current.type('theo'));
  await act(async () => result.current.search());
  expect(result.current.phase).toBe(ofHandle);
  await act(async () => result.current.redeem('code'));
  expect(result.current.phase).toBe(ofCode);
});
