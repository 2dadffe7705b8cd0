import { isVoiceNote } from '../../chat/conversations';
import type { ChatMessage, KeptMedia } from '../../chat/records';
import type { ChatMedia } from '../../core/media';
import type { OneTimeView } from '../viewers/OneTimeViewer';

/** What kind of content an unopened one-time message holds. */
export function sealedText({ media }: Pick<ChatMessage, 'media'>): string {
  if (!media) return 'Message, opens once';
  return isVoiceNote(media) ? 'Voice note, one time only' : 'Photo, one time only';
}

/** The content of a one-time message. Null when it cannot be read: then it must not be marked as opened. */
export async function viewOf(
  { media, text }: ChatMessage,
  readMedia: (media: KeptMedia) => Promise<ChatMedia | null>,
): Promise<OneTimeView | null> {
  if (!media) return { kind: 'text', text };
  const content = await readMedia(media).catch(() => null);
  return content && { kind: isVoiceNote(media) ? 'voice' : 'photo', media: content };
}
