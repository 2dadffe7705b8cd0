const mockNow = { token: null as string | null, lang: 'th' };
jest.mock('#/i18n', () => ({ useLanguage: () => ({ lang: mockNow.lang }) }));
jest.mock('./AuthProvider', () => ({ useAuth: () => ({ token: mockNow.token }) }));
jest.mock('./account', () => ({ setUserLanguage: jest.fn(async () => null) }));

import { act, renderHook } from '@testing-library/react-native';
import { setUserLanguage } from './account';
import { useLanguageSync } from './useLanguageSync';

test('the language is sent once a session and once a change, and again after a failure', async () => {
  const send = jest.mocked(setUserLanguage);
  const { rerender } = renderHook(() => useLanguageSync());
  const sentWith = async (token: string | null, lang: string) => {
    send.mockClear();
    Object.assign(mockNow, { token, lang });
    await act(async () => rerender(null));
    return send.mock.calls.map(([, language]) => language);
  };
  expect(await sentWith(null, 'th')).toEqual([]);
  expect(await sentWith('first', 'th')).toEqual(['th']);
  expect(await sentWith('renewed', 'th')).toEqual([]);
  send.mockRejectedValueOnce(new Error('offline'));
  expect(await sentWith('renewed', 'es')).toEqual(['es']);
  expect(await sentWith('renewed again', 'es')).toEqual(['es']);
  expect(await sentWith(null, 'es')).toEqual([]);
  expect(await sentWith('next session', 'es')).toEqual(['es']);
});
