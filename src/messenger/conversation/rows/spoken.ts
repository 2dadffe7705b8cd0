import { clockTime, isTooLarge, previewOf, shownTime } from '../../chat/conversations';
import type { ChatMessage } from '../../chat/records';
import type { Status } from '../../core/messages';
import { stateText } from '../../ui/DeliveryState';
import { previewText } from '../../ui/previews';
import type { Translate } from '../../ui/text';

interface Facts {
  /** Who wrote it, where that was not the user. */
  author: string;
  status?: Status;
}

/** What a screen reader says of a message: who wrote it, what it holds, how far it has come, and when that was. */
export function spokenMessage(t: Translate, message: ChatMessage, { author, status }: Facts): string {
  const { out, text, forwarded } = message;
  const [fallback, kind] = previewOf(message);
  const content = [forwarded && 'Forwarded', previewText(t, fallback, kind), kind && !message.oneTime && text];
  const state = out && status ? [stateText(status, isTooLarge(message))] : [];
  const words = [content.filter(Boolean).join('. '), ...state, clockTime(shownTime(message))];
  return `${out ? 'You' : author}: ${words.join(', ')}`;
}
