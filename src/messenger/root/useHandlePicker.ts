import { useEffect, useRef, useState } from 'react';
import { useChange } from '#/ui/loading';
import { useAuth } from '../chat/AuthProvider';
import { rest } from '../core/rest';
import { checkFromAnswer, faultOf, type HandleCheck, normaliseHandle, suggestions } from './handles';

const CHECK_DELAY_MS = 420;

/** The choice of a handle: checked while it is typed, then claimed for good. */
export function useHandlePicker() {
  const { session } = useAuth();
  const [text, setText] = useState('');
  const [offers, setOffers] = useState(suggestions);
  const [check, setCheck] = useState<HandleCheck>('idle');
  const { isBusy, make } = useChange();
  const [claimed, setClaimed] = useState<string | null>(null);
  const turn = useRef(0);
  const handle = normaliseHandle(text);
  const bearer = session?.session;

  useEffect(() => {
    turn.current += 1;
    const mine = turn.current;
    const fault = faultOf(handle);
    setCheck(fault ?? 'checking');
    if (fault || !bearer) return;
    const timer = setTimeout(() => {
      rest.checkUsername(bearer, handle).then(
        (answer) => mine === turn.current && setCheck(checkFromAnswer(answer?.status)),
        () => mine === turn.current && setCheck('error'),
      );
    }, CHECK_DELAY_MS);
    return () => clearTimeout(timer);
  }, [handle, bearer]);

  const claim = async () => {
    if (!bearer || check !== 'available') return;
    // The claim may have arrived and only its answer been lost, this time or before. A handle cannot be changed then.
    const outcome = await make(rest.setUsername(bearer, session?.userId ?? '', handle), handle);
    if (!outcome) return;
    if (outcome.end === 'done') return setClaimed(outcome.answer);
    const status = outcome.error.code ?? 'error';
    setCheck(status === 'available' ? 'invalid' : checkFromAnswer(status));
  };

  return {
    text,
    setText,
    handle,
    check,
    offers,
    surprise: () => setOffers(suggestions()),
    isBusy,
    claim,
    /** The handle that the back end holds for this account. */
    claimed,
  };
}
