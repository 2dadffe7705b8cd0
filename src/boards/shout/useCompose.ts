import { useEffect, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { useT } from '#/i18n';
import { useDraft } from '#/ui/drafts';
import { useSending } from '#/ui/loading';
import { createShout, getMyShout } from './client';
import { changeDraft, EMPTY_DRAFT, isEntered, newShoutOf, type ShoutDraft, validate } from './rules';

/** A shout being written. With `editId` it begins as a copy of an own one; sending always makes a new one. */
export function useCompose(editId: string | undefined) {
  const { token } = useAuth();
  const t = useT();
  const draft = useDraft<ShoutDraft>(`shout.${editId ?? 'new'}`, EMPTY_DRAFT);
  const [isPrefilling, setPrefilling] = useState(editId !== undefined && !draft.hasDraft);
  const sending = useSending<string>(`shout.${editId ?? 'new'}`);
  const [error, setError] = useState<string | null>(null);
  /** What the back end says of the shout that was sent: "live", or another state while a person reads it. */
  const [result, setResult] = useState<string | null>(null);

  useEffect(() => {
    if (!isPrefilling || !editId) return;
    let isCurrent = true;
    getMyShout(token, editId)
      .then(({ type, headline, note, offering, rejectionReason }) => {
        if (isCurrent) draft.set(changeDraft(EMPTY_DRAFT, { type, headline, note, offering, rejectionReason }));
      })
      .catch(() => isCurrent && setError(t('shoutCompose.could_not_open_that_shout')))
      .finally(() => isCurrent && setPrefilling(false));
    return () => {
      isCurrent = false;
    };
  }, []);

  async function send() {
    const problem = validate(draft.value);
    setError(problem);
    if (problem) return;
    const body = newShoutOf(draft.value);
    const outcome = await sending.send(JSON.stringify(body), createShout(token, body));
    if (outcome?.end === 'done') {
      draft.clearSent(draft.value);
      setResult(outcome.answer);
    } else if (outcome) {
      setError(outcome.error.message || 'Could not send. Try again.');
    }
  }

  return {
    draft: draft.value,
    isEntered: isEntered(draft.value),
    isPrefilling,
    isSending: sending.isBusy,
    error,
    result,
    send,
    discard: draft.clear,
    change(changes: Partial<ShoutDraft>) {
      // A draft that is being sent does not change, so that it can be cleared when the back end has taken it.
      if (sending.isBusy) return;
      setError(null);
      draft.update((current) => changeDraft(current, changes));
    },
  };
}
