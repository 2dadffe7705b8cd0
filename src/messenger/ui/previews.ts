import type { PreviewKind } from '../chat/records';
import type { MessagesKey, Translate } from './text';

export const PREVIEW_KEYS: Record<PreviewKind, MessagesKey> = {
  undecryptable: 'messages.preview.undecryptable',
  prePhone: 'messages.preview.pre_phone',
  spent: 'messages.preview.spent',
  voiceOnce: 'messages.preview.voice_once',
  photoOnce: 'messages.preview.photo_once',
  messageOnce: 'messages.preview.message_once',
  voice: 'messages.preview.voice',
  photo: 'messages.preview.photo',
};

/** The last message of a conversation in one line; `fallback` is the text itself. */
export const previewText = (t: Translate, fallback: string, kind?: PreviewKind): string =>
  kind ? t(PREVIEW_KEYS[kind]) : fallback;
