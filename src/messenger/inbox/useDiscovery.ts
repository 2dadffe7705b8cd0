import { useRef, useState } from 'react';
import { useAuth } from '../chat/AuthProvider';
import { rest, statusOf } from '../core/rest';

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

  async function look(ask: (session: string) => Promise<FoundUser>, failure: (status?: number) => Phase) {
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
      (user) => (user?.userId ? settle('found', user) : settle(failure())),
      (error) => settle(statusOf(error) === 429 ? 'ratelimited' : failure(statusOf(error))),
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
      if (handle)
        void look(
          (token) => rest.resolveUsername(token, handle),
          (status) => (status === 404 ? 'notfound' : 'error'),
        );
    },
    redeem(code: string) {
      if (!code) {
        turn.current += 1;
        setFound(null);
        return setPhase('codeinvalid');
      }
      void look(
        (token) => rest.redeemShareCode(token, code),
        () => 'codeinvalid',
      );
    },
  };
}
