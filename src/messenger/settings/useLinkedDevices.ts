import { useLoaded } from '#/ui/loading';
import type { LinkActions } from '../chat/chat';
import { useChat } from '../chat/useChat';
import { inOrder } from './devices';

const loadDevices = async (_: string, linking: LinkActions) => inOrder(await linking.linkedDevices());

/** The devices that can open the account's messages, asked for each time the page comes to the front. */
export function useLinkedDevices() {
  const { linking } = useChat();
  return useLoaded(loadDevices, linking);
}
