import { useRef, useState } from 'react';
import { isRefusal } from '#/api/http';
import { useAuth } from '../chat/AuthProvider';
import { rest, statusOf } from '../core/rest';
import { leadsNowhere } from './shareCode';

interface FoundUser {
  userId: string;
  username?: string;
  avatar?: string;
  photo?: string;
}

type Phase = 'idle' | 'searching' | 'found' | 'notfound' | 'error' | 'ratelimited' | 'codeinvalid';

/** Finds one person by exact handle or by contact code. Answers to earlier searches are ignored. */
export function useDiscovery() {
  const { session } = useAuth();
  const [text, setText] = useState('');
  const [phase, setPhase] = useState<Phase>('idle');
  const [found, setFound] = useState<FoundUser | null>(null);
  const turn = useRef(0);
  const bearer = session?.session;

  /** `missing`: what the back end's own "no" means. Any other failure says nothing about the person. */
  async function look(
    ask: (session: string) => Promise<FoundUser>,
    missing: Phase,
    isMissing: (error: unknown) => boolean,
  ) {
    if (!bearer) return;
    turn.current += 1;
    const mine = turn.current;
    const settle = (next: Phase, user: FoundUser | null = null) => {
      if (mine !== turn.current) return;
      setFound(user);
      setPhase(next);
    };
    setFound(null);
    setPhase('searching');
    await ask(bearer).then(
      (user) => (user?.userId ? settle('found', user) : settle('error')),
      (error) => {
        if (statusOf(error) === 429) settle('ratelimited');
        else settle(isMissing(error) ? missing : 'error');
      },
    );
  }

  return {
    hasSession: bearer !== undefined,
    ownId: session?.userId,
    text,
    type(next: string) {
      turn.current += 1;
      setText(next);
      setPhase('idle');
    },
    phase,
    found,
    search() {
      const handle = text.trim().replace(/^@/, '');
      if (!handle) return;
      const find = (token: string) => rest.resolveUsername(token, handle);
      void look(find, 'notfound', (error) => isRefusal(error, 404));
    },
    redeem(code: string) {
      if (!code) {
        turn.current += 1;
        setFound(null);
        return setPhase('codeinvalid');
      }
      const redeem = (token: string) => rest.redeemShareCode(token, code);
      // Only the back end's own word ends a code here: its owner would be asked for a new one, which ends a good one.
      void look(redeem, 'codeinvalid', leadsNowhere);
    },
  };
}
