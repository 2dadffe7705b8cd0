import { useEffect, useState } from 'react';
import { ignoreFailure } from '#/base/inBackground';
import { useAuth } from '../chat/AuthProvider';
import { records } from '../core/recordStore';
import { rest } from '../core/rest';
import { createShareCode } from './shareCode';

type Phase = 'loading' | 'ready' | 'needs' | 'error';

export function useShareCode() {
  const { session } = useAuth();
  const [code, setCode] = useState<string | null>(null);
  const [phase, setPhase] = useState<Phase>('loading');
  const [isBusy, setBusy] = useState(false);
  const bearer = session?.session;
  const userId = session?.userId;

  const show = (next: string | null) => {
    setCode(next);
    setPhase(next ? 'ready' : 'needs');
  };
  const fail = (error: unknown) => {
    ignoreFailure(error);
    setPhase('error');
  };
  const owner = () => (bearer && userId ? createShareCode({ records, rest, session: bearer, userId }) : null);

  useEffect(() => {
    let isCurrent = true;
    owner()
      ?.find()
      .then(
        (found) => isCurrent && show(found),
        (error) => isCurrent && fail(error),
      );
    return () => {
      isCurrent = false;
    };
  }, [bearer, userId]);

  const run = async (task: 'find' | 'mint') => {
    const own = owner();
    if (!own || isBusy) return;
    setBusy(true);
    await own[task]().then(show, fail);
    setBusy(false);
  };

  return {
    code,
    phase,
    isBusy,
    username: session?.username,
    mint: () => run('mint'),
    /** Looks for a code first: a new one would end one that is in use. */
    retry: () => run('find'),
  };
}
