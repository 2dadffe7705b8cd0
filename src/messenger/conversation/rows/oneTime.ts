import { isVoiceNote } from '../../chat/conversations';
import type { ChatMedia, ChatMessage, KeptMedia } from '../../chat/records';
import type { OneTimeView } from '../viewers/OneTimeViewer';

/** What a sealed message is, before it is opened. */
export function sealedText({ media }: Pick<ChatMessage, 'media'>): string {
  if (!media) return 'Message, opens once';
  return isVoiceNote(media) ? 'Voice note, one time only' : 'Photo, one time only';
}

/** Takes the content out of a one-time message. Null when it cannot be read: then it must not be spent. */
export async function viewOf(
  { media, text }: ChatMessage,
  readMedia: (media: KeptMedia) => Promise<ChatMedia | null>,
): Promise<OneTimeView | null> {
  if (!media) return { kind: 'text', text };
  const content = await readMedia(media).catch(() => null);
  return content && { kind: isVoiceNote(media) ? 'voice' : 'photo', media: content };
}
