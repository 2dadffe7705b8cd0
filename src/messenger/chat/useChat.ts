import { useContext, useEffect, useState, useSyncExternalStore } from 'react';
import type { ChatMedia } from '../core/media';
import { ChatContext } from './ChatProvider';
import type { Chat, ChatActions } from './chat';
import type { KeptMedia } from './records';
import { createWatch } from './store/watch';

/**
 * `useChat((chat) => chat.messagesFor(id))` gives what the chats say, and draws the screen again when that changes.
 * `useChat()` gives what can be done; it never draws anything again.
 */
export function useChat(): ChatActions;
export function useChat<Value>(read: (chat: Chat) => Value): Value;
export function useChat<Value>(read?: (chat: Chat) => Value): Value | ChatActions {
  const engine = useContext(ChatContext);
  if (!engine) throw new Error('useChat must be used within a ChatProvider');
  const [watch] = useState(() => createWatch<Value | undefined>());
  const readChat = () => read?.(engine.chat);
  const value = useSyncExternalStore(engine.subscribe, () => watch(readChat));
  return read ? (value as Value) : engine.chat;
}

/** The content of a photo or voice note: undefined until it has been read, null when it is gone. */
export function useMedia(media?: KeptMedia): ChatMedia | null | undefined {
  const { readMedia } = useChat();
  const [read, setRead] = useState<{ file: string; content: ChatMedia | null }>();
  const file = media?.file;

  useEffect(() => {
    if (!media) return;
    let isCurrent = true;
    readMedia(media)
      .catch(() => null)
      .then((content) => {
        if (isCurrent) setRead({ file: media.file, content });
      });
    return () => {
      isCurrent = false;
    };
  }, [file]);

  return read && read.file === file ? read.content : undefined;
}
