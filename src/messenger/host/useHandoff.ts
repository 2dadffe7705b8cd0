import { useEffect, useRef, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { ApiError } from '#/api/http';
import { handoffToken } from '#/api/launcher';
import { ignoreFailure } from '#/base/inBackground';
import { errorReporting } from '#/platform/errorReporting';
import { MintFailed, mintWithRetry } from './mint';

type MintState = 'idle' | 'minting' | 'done';

/** How often a token is asked for while the failure stands on the page. Out of sight, the pauses grow slowly. */
const LATER_MS = 10_000;
const LONGEST_HIDDEN_MS = 10 * 60_000;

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

/**
 * The token with which the messenger signs in: fetched once, whatever happens to the main token later. `isHidden`: the
 * user has not opened Messages.
 */
export function useHandoff(isHidden: boolean) {
  const { token } = useAuth();
  const present = useRef(token);
  const isMounted = useRef(true);
  const state = useRef<MintState>('idle');
  const [handoff, setHandoff] = useState<string | null>(null);
  const [hasFailed, setFailed] = useState(false);
  /** The failure was that of the line, or of the back end, and may pass. */
  const [isWaiting, setWaiting] = useState(false);
  const [retries, setRetries] = useState(0);
  const mint = async () => {
    if (!present.current) throw new Error('signed out');
    return (await handoffToken(present.current, 'messenger')).token;
  };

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
    setWaiting(false);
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
        setWaiting(true);
        report(error);
      },
    );
  }, [token, retries]);

  useEffect(() => {
    if (!isWaiting) return;
    const tryAgain = async () => {
      const minted = await mint();
      if (!isMounted.current || state.current !== 'idle') return;
      state.current = 'done';
      setWaiting(false);
      setFailed(false);
      setHandoff(minted);
    };
    let timer: ReturnType<typeof setTimeout>;
    const schedule = (pause: number) => {
      timer = setTimeout(() => {
        tryAgain().catch(ignoreFailure);
        schedule(isHidden ? Math.min(1.25 * pause, LONGEST_HIDDEN_MS) : pause);
      }, pause);
    };
    schedule(LATER_MS);
    return () => clearTimeout(timer);
  }, [isWaiting, isHidden]);

  return {
    handoff,
    hasFailed,
    retry() {
      if (state.current !== 'idle') return;
      setFailed(false);
      setRetries(retries + 1);
    },
    /** The messenger cannot open with it, or could not be drawn. */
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
