import { useState } from 'react';
import { useSaid } from '#/ui/reader';
import type { ChatMessage } from '../chat/records';
import { useT } from '../ui/text';
import { useMember } from '../ui/useMember';
import { spokenMessage } from './rows/spoken';

/** Says what others write while their thread is open. */
export function useSaidMessages(messages: readonly ChatMessage[], peer?: string): void {
  const t = useT();
  const newest = messages.findLast(({ out, system, call }) => !out && !system && !call);
  const [known] = useState(newest?.id);
  const { name } = useMember(newest?.sender ?? peer ?? '');
  useSaid(newest && newest.id !== known && spokenMessage(t, newest, { author: name }), newest?.id);
}
