import { useEffect, useRef, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { ApiError } from '#/api/http';
import { handoffToken } from '#/api/launcher';
import { errorReporting } from '#/platform/errorReporting';
import { MintFailed, mintWithRetry } from './mint';

type MintState = 'idle' | 'minting' | 'done';

function report(error: unknown) {
  const last = error instanceof MintFailed ? error.last : error;
  const refusal = last instanceof ApiError ? last : null;
  errorReporting.exception(error instanceof Error ? error : new Error(String(error)), {
    tags: {
      area: 'messages',
      call: 'handoff_mint',
      attempts: String(error instanceof MintFailed ? error.attempts : 1),
      status: refusal?.status ? String(refusal.status) : 'network',
      ...(refusal?.code && { code: refusal.code }),
    },
  });
}

/** The token with which the messenger signs in: fetched once, whatever happens to the main token later. */
export function useHandoff() {
  const { token } = useAuth();
  const present = useRef(token);
  const isMounted = useRef(true);
  const state = useRef<MintState>('idle');
  const [handoff, setHandoff] = useState<string | null>(null);
  const [hasFailed, setFailed] = useState(false);
  const [retries, setRetries] = useState(0);

  useEffect(() => {
    present.current = token;
  }, [token]);
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);

  useEffect(() => {
    if (state.current !== 'idle' || !token) return;
    state.current = 'minting';
    setFailed(false);
    const mint = async () => {
      if (!present.current) throw new Error('signed out');
      return (await handoffToken(present.current, 'messenger')).token;
    };
    mintWithRetry(mint, () => isMounted.current && present.current !== null).then(
      (minted) => {
        state.current = 'done';
        if (isMounted.current) setHandoff(minted);
      },
      (error) => {
        if (!isMounted.current) return;
        state.current = 'idle';
        if (!present.current) return;
        setFailed(true);
        report(error);
      },
    );
  }, [token, retries]);

  return {
    handoff,
    hasFailed,
    retry() {
      if (state.current !== 'idle') return;
      setFailed(false);
      setRetries(retries + 1);
    },
    /** The messenger cannot open with it. */
    giveUp() {
      state.current = 'idle';
      setHandoff(null);
      setFailed(true);
    },
    /** The messenger back end did not take the token: a new one is fetched. */
    renew() {
      if (state.current !== 'done') return;
      state.current = 'idle';
      setHandoff(null);
      setRetries(retries + 1);
    },
  };
}
