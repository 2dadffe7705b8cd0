// Checks that an action taken from one mount of the provider still reaches the messenger after
// another mount has replaced it, since the module holds a single overlay that outlives both.
jest.mock('#/api/AuthProvider', () => ({ useAuth: () => ({ token: 'token' }) }));
jest.mock('#/api/notifications', () => ({ getFeed: async () => ({ items: [] }) }));
jest.mock('#/platform/push', () => ({ push: { onReceived: () => () => {} } }));

import { act, renderHook } from '@testing-library/react-native';
import { MessagesTileProvider, useMessagesTile } from './MessagesTileProvider';

test('a message that was tapped before the phone ended the page of the app opens in the next page', async () => {
  const start = () => renderHook(useMessagesTile, { wrapper: MessagesTileProvider });
  const old = start();
  const { openConversation } = old.result.current;
  old.unmount();
  const { result } = start();
  // The second mount has set a token again; unmounting the first had cleared it, and without one
  // nothing opens.
  await act(async () => openConversation('u-theo'));
  expect(result.current).toMatchObject({ visible: true, openConversationPeerId: 'u-theo' });
});
