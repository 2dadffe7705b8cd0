import { useLoaded } from '#/ui/loading';
import { useChat } from '../chat/useChat';
import { inOrder } from './devices';

/** The devices that can open the account's messages, asked for each time the page comes to the front. */
export function useLinkedDevices() {
  const { linking } = useChat();
  return useLoaded(async () => inOrder(await linking.linkedDevices()));
}
