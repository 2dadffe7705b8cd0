import { useState } from 'react';
import { useSaid } from '#/ui/reader';
import type { ChatMessage } from '../chat/records';
import { useT } from '../ui/text';
import { useMember } from '../ui/useMember';
import { spokenMessage } from './rows/spoken';

/** Says what others write while their thread is open, and which own message could not be sent. */
export function useSaidMessages(messages: readonly ChatMessage[], peer?: string): void {
  const t = useT();
  const newest = messages.findLast(({ out, system, call }) => !out && !system && !call);
  const [known] = useState(newest?.id);
  const { name } = useMember(newest?.sender ?? peer ?? '');
  const failed = useJustFailed(messages);
  useSaid(newest && newest.id !== known && spokenMessage(t, newest, { author: name }), newest?.id);
  useSaid(failed && spokenMessage(t, failed, { author: name, status: 'failed' }), failed?.id);
}

/** The own message that has failed last, until another one fails or one of them is tried again. */
function useJustFailed(messages: readonly ChatMessage[]): ChatMessage | undefined {
  const failed = messages.filter(({ out, status }) => out && status === 'failed').map(({ id }) => id);
  const [seen, setSeen] = useState<{ failed: readonly string[]; last?: string }>({ failed });
  if (failed.join() !== seen.failed.join()) {
    setSeen({ failed, last: failed.findLast((id) => !seen.failed.includes(id)) });
  }
  return messages.find(({ id }) => id === seen.last);
}
