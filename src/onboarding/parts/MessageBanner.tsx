/*
 * Picks the words for a sliding banner: a dictionary key is translated and wins over plain text,
 * and a null message passes on none.
 */
import { useT } from '#/i18n';
import { SlidingBanner } from '#/ui/parts/SlidingBanner';
import { spacing } from '#/ui/theme';
import type { Message } from '../rules';

/** Stands in the column of a `FormPage`. */
export function MessageBanner({ message }: { message: Message | null }) {
  const t = useT();
  return <SlidingBanner message={message?.key ? t(message.key) : message?.text} gap={spacing.lg} />;
}
