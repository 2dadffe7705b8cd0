import { useState } from 'react';
import type { ChatMessage } from '../chat/records';
import { useChat } from '../chat/useChat';
import { viewOf } from './rows/oneTime';
import type { OneTimeView } from './viewers/OneTimeViewer';

/** Opens one-time messages. The content is read first: a message that cannot be read is not marked as opened. */
export function useOneTimeView(spend: (message: string) => void) {
  const { readMedia } = useChat();
  const [view, setView] = useState<OneTimeView | null>(null);
  const [opening, setOpening] = useState<string | null>(null);

  const open = async (message: ChatMessage) => {
    if (opening) return;
    setOpening(message.id);
    const content = await viewOf(message, readMedia);
    setOpening(null);
    if (!content) return;
    setView(content);
    spend(message.id);
  };
  return { view, open: (message: ChatMessage) => void open(message), close: () => setView(null) };
}
