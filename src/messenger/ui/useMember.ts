import { useChat } from '../chat/useChat';
import { avatarColor, colorFor, initialOf } from './people';

/** A member of a group under the name that the user gave them, else their handle. */
export function useMember(user: string) {
  const name = useChat((chat) => chat.nameFor(user) ?? chat.handleFor(user));
  const colorIndex = useChat((chat) => chat.personFor(user)?.colorIndex) ?? colorFor(user);
  const photo = useChat((chat) => chat.photoFor(user));
  return { name, initial: initialOf(name), color: avatarColor(colorIndex), photo };
}
