import { useT } from '#/i18n';
import { ErrorBanner } from '#/ui/kit';
import type { Message } from '../rules';

export function MessageBanner({ message }: { message: Message | null }) {
  const t = useT();
  return <ErrorBanner message={message?.key ? t(message.key) : message?.text} />;
}
