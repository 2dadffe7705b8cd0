import { act, renderHook } from '@testing-library/react-native';
import { handoffToken } from '#/api/launcher';
import { storage } from '#/platform/storage';
import { useEntrance } from './useEntrance';

let mockToken = 'first';
jest.mock('#/api/AuthProvider', () => ({ useAuth: () => ({ token: mockToken }) }));
jest.mock('#/api/launcher', () => ({ handoffToken: jest.fn(async () => ({ token: 'pass' })) }));

const open = async () => {
  const shop = renderHook(useEntrance, {});
  await act(async () => {});
  return shop;
};

test('a renewed session does not reload the open shop', async () => {
  await storage.set('shop.clean', '1');
  const { result, rerender } = await open();
  const { address } = result.current;
  expect(address).toMatch(/\/handoff\?t=pass&/);
  mockToken = 'second';
  rerender({});
  await act(async () => {});
  expect(result.current.address).toBe(address);
  expect(handoffToken).toHaveBeenCalledTimes(1);
});

test('in a new session the shop opens when the site data has been erased', async () => {
  await storage.remove('shop.clean');
  const { result } = await open();
  expect(result.current).toMatchObject({ mustErase: true, address: null });
  await act(async () => result.current.onErased(false));
  expect(result.current.address).not.toBeNull();

  // Not everything could be erased: the next opening tries again.
  const again = await open();
  expect(again.result.current.mustErase).toBe(true);
  await act(async () => again.result.current.onErased(true));
  expect((await open()).result.current.mustErase).toBe(false);
});
