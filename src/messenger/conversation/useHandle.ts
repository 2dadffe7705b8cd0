import { isUnresolvedHandle } from '../chat/people';
import { useChat } from '../chat/useChat';
import type { ConversationStub } from '../navigation/routes';

/** The person's handle. A page may be opened before it is known, and stay open when it is no longer kept. */
export function useHandle({ userId, handle }: ConversationStub): string {
  const known = useChat((chat) => chat.handleFor(userId));
  return known && !isUnresolvedHandle(userId, known) ? known : handle;
}
