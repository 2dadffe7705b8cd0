import { useEffect, useRef, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { ApiError } from '#/api/http';
import { handoffToken } from '#/api/launcher';
import { useMessagesTile } from '#/navigation';
import { errorReporting } from '#/platform/errorReporting';
import { push } from '#/platform/push';
import type { SignInEnd } from '../core/session';
import { MintFailed, mintWithRetry } from './mint';

/** How often another token is asked for while the messenger is needed and no answer has come. */
const NEXT_TRY_MS = 10_000;
/** How long a call rings. */
const RING_MS = 45_000;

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
 * The token with which the messenger signs in: fetched once, whatever happens to the main token later. Where that or the
 * sign-in gets no answer, another one is fetched while the messenger is needed; after a refusal only when the user opens
 * it again. `isInSight`: a person can see the messenger.
 */
export function useHandoff(isInSight: boolean, isActive: boolean) {
  const { token } = useAuth();
  const { openNonce } = useMessagesTile();
  /** Also null once the host is gone. */
  const present = useRef<string | null>(null);
  /** A token is being fetched, or the messenger is signing in with one. */
  const isBusy = useRef(false);
  const [handoff, setHandoff] = useState<string | null>(null);
  const [end, setEnd] = useState<SignInEnd>();
  // What the user has not opened was started for a call.
  const [calledAt, setCalledAt] = useState(() => (openNonce === 0 ? Date.now() : 0));

  useEffect(() => {
    present.current = token;
    return () => {
      present.current = null;
    };
  }, [token]);

  async function newHandoff() {
    if (!present.current) throw new Error('signed out');
    return (await handoffToken(present.current, 'messenger')).token;
  }
  function mint(minting: () => Promise<string>, onFailed?: (error: unknown) => void) {
    if (isBusy.current || !present.current) return;
    isBusy.current = true;
    minting().then(setHandoff, (error) => {
      isBusy.current = false;
      if (!present.current) return;
      const last = error instanceof MintFailed ? error.last : error;
      setEnd(last instanceof ApiError && last.isRefusal ? 'refused' : 'unanswered');
      onFailed?.(error);
    });
  }
  function begin() {
    setEnd(undefined);
    mint(() => mintWithRetry(newHandoff, () => present.current !== null), report);
  }

  function finish(next: SignInEnd) {
    isBusy.current = false;
    setEnd(next);
  }

  useEffect(() => {
    if (!handoff && !end) begin();
  }, [token]);
  useEffect(() => {
    if (end && end !== 'done') begin();
  }, [openNonce]);

  useEffect(
    () =>
      push.onReceived(({ event_type: event }) => {
        if (event === 'messages.incoming_call') setCalledAt(Date.now());
      }),
    [],
  );
  useEffect(() => {
    if (end !== 'unanswered') return;
    const isNeeded = () => isInSight || Date.now() - calledAt < RING_MS;
    if (isActive || isNeeded()) mint(newHandoff);
    const timer = setInterval(() => isNeeded() && mint(newHandoff), NEXT_TRY_MS);
    return () => clearInterval(timer);
  }, [end, isActive, isInSight, calledAt]);

  return {
    handoff,
    hasFailed: handoff === null && end !== undefined,
    retry: begin,
    newHandoff,
    /** How the messenger's sign-in with the token has ended. */
    onSignIn: finish,
    /** The messenger could not be drawn, or its records not be read. */
    giveUp() {
      setHandoff(null);
      finish('refused');
    },
  };
}
