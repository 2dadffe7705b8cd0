const mockNow = { isFocused: true, visible: false, isHeld: false, isSessionOver: false, isActive: true };
jest.mock('@react-navigation/native', () => ({ useIsFocused: () => mockNow.isFocused }));
jest.mock('#/navigation', () => ({
  useMessagesTile: () => ({ visible: mockNow.visible }),
  holds: { isUnderWay: () => mockNow.isHeld },
}));
jest.mock('#/api/AuthProvider', () => ({ useAuth: () => ({ token: 'token' }) }));
jest.mock('#/api/client', () => ({ isSessionOver: () => mockNow.isSessionOver }));
jest.mock('#/api/launcher', () => ({ handoffToken: jest.fn() }));
jest.mock('#/platform/appState', () => ({ onAppActive: () => {}, isAppActive: () => mockNow.isActive }));
jest.mock('#/ui/links', () => ({ openAddress: jest.fn() }));

import { act, renderHook } from '@testing-library/react-native';
import { handoffToken } from '#/api/launcher';
import { openAddress } from '#/ui/links';
import { useWebApp } from './useWebApp';

const usual = { ...mockNow };

function setUp() {
  const answers: ((token: string) => void)[] = [];
  jest
    .mocked(handoffToken)
    .mockImplementation(() => new Promise((resolve) => answers.push((token) => resolve({ token }))));
  const hook = renderHook(useWebApp);
  const tap = (...args: Parameters<ReturnType<typeof useWebApp>['open']>) =>
    act(async () => void hook.result.current.open(...args));
  return { hook, tap, answer: (index: number) => act(async () => answers[index]?.(`t${index}`)) };
}

beforeEach(() => {
  jest.clearAllMocks();
  Object.assign(mockNow, usual);
});

test('a tile takes one tap, and of two tiles the last one opens', async () => {
  const { hook, tap, answer } = setUp();
  await tap('shop', 'https://shop.example');
  await tap('shop', 'https://shop.example');
  expect(handoffToken).toHaveBeenCalledTimes(1);
  expect(hook.result.current.awaited).toBe('shop');
  await tap('creator', 'https://creator.example');
  await answer(1);
  await answer(0);
  expect(jest.mocked(openAddress).mock.calls).toEqual([['https://creator.example/handoff?t=t1']]);
  expect(hook.result.current.awaited).toBeUndefined();
});

test.each([{ isFocused: false }, { visible: true }, { isHeld: true }, { isSessionOver: true }, { isActive: false }])(
  'an answer that comes when the user no longer waits for it opens nothing: %j',
  async (change) => {
    const { hook, tap, answer } = setUp();
    await tap('shop', 'https://shop.example');
    Object.assign(mockNow, change);
    hook.rerender({});
    await answer(0);
    expect(openAddress).not.toHaveBeenCalled();
  },
);
