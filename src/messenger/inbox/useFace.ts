import type { ConversationSummary } from '../chat/records';
import { useChat } from '../chat/useChat';
import { initialOf } from '../ui/people';

/** How the other person of a conversation is shown: the user's own name for them, the letter on the avatar, the photo. */
export function useFace({ userId, initial }: ConversationSummary) {
  const name = useChat((chat) => chat.nameFor(userId));
  const photo = useChat((chat) => chat.photoFor(userId));
  return { name, label: name ? initialOf(name) : initial, photo };
}
