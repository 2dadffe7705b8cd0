import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { ApiError, messageOf } from '#/api/http';
import { ignoreFailure } from '#/base/inBackground';
import { useT } from '#/i18n';
import { getCaveoSession, type SearchResult, searchIdentifier } from '../client';
import { complaintOf } from '../forms/rules';
import { identifierIn, isSameSubject, lastFlagged } from '../subjects';
import type { IdentifierType } from '../vocabulary';
import { createSearchHistory, type SearchHistoryEntry } from './history';

/** The answer to a search, with the text that was searched. */
export interface SearchAnswer extends SearchResult {
  searched: string;
}

/** How an answer is shown: its counts decide, whatever came with them. */
export function viewOf({ redFlagCount, greenFlagCount }: SearchResult): 'flagged' | 'greenOnly' | 'clear' {
  if (redFlagCount > 0) return 'flagged';
  return greenFlagCount > 0 ? 'greenOnly' : 'clear';
}

const entryOf = (type: IdentifierType, value: string, { redFlagCount }: SearchResult): SearchHistoryEntry => ({
  type,
  value,
  outcome: redFlagCount > 0 ? 'flagged' : 'clear',
  reportCount: redFlagCount,
});

/** The back end refuses a text that can be nobody's number, name or address. It says so in English alone. */
const isImpossible = (failure: unknown) =>
  failure instanceof ApiError && complaintOf(failure.details)?.field === 'value';

interface Prefill {
  prefill?: string;
}

/**
 * Searching, its answer and what was searched before. `params` are the route's: each new record is a new request, for a
 * search or, without a number, for an empty page.
 */
export function useSearch(params: Prefill | undefined) {
  const t = useT();
  const { token } = useAuth();
  const [type, setType] = useState<IdentifierType>('phone');
  const [text, setText] = useState('');
  const [isBusy, setBusy] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const [answer, setAnswer] = useState<SearchAnswer | null>(null);
  const [history] = useState(createSearchHistory);
  const entries = useSyncExternalStore(history.subscribe, history.get);
  const lastSearch = useRef(0);
  const handled = useRef<Prefill | undefined>(undefined);
  const flagged = useSyncExternalStore(lastFlagged.subscribe, lastFlagged.get);

  /** The search begun last decides what is shown, whichever answers first. */
  async function performSearch(kind: IdentifierType, typed: string) {
    const searched = identifierIn(kind, typed);
    if (!token || !searched) return;
    lastSearch.current += 1;
    const turn = lastSearch.current;
    setBusy(true);
    setError(null);
    try {
      const result = await searchIdentifier(token, kind, searched);
      void history.add(entryOf(kind, searched, result));
      if (turn === lastSearch.current) setAnswer({ ...result, searched });
    } catch (failure) {
      if (turn === lastSearch.current) {
        setError(isImpossible(failure) ? t(`reportForm.please_enter_a_valid_${kind}`) : messageOf(failure));
        // The button searches what stands in the field: a row of the history has left another client there.
        setText(typed);
      }
    }
    if (turn === lastSearch.current) setBusy(false);
  }

  /** An answer that is still on its way would open the result again. */
  function goBack() {
    lastSearch.current += 1;
    setBusy(false);
    setAnswer(null);
    setError(null);
  }

  /** A change of the field ends the wait for the answer to what stood in it. */
  function edit(next: string) {
    lastSearch.current += 1;
    setBusy(false);
    setText(next);
  }

  useEffect(() => {
    if (!params || !token || handled.current === params) return;
    handled.current = params;
    const asked = params.prefill?.trim() ?? '';
    const isOnScreen = answer?.type === 'phone' && answer.searched === asked;
    if (isOnScreen && viewOf(answer) === 'flagged') return;
    // An earlier answer goes at once: it would pass for the new one.
    goBack();
    setType('phone');
    setText(asked);
    void performSearch('phone', asked);
  }, [params, token]);

  // With her flag, every answer about the same client but a warning is out of date.
  useEffect(() => {
    if (!flagged || !answer || viewOf(answer) === 'flagged') return;
    if (isSameSubject(flagged, { type: answer.type, value: answer.searched })) setAnswer(null);
  }, [flagged]);

  // The sign-in to the back end runs while the user types.
  useEffect(() => {
    if (token && !params?.prefill) getCaveoSession(token).catch(ignoreFailure);
  }, [token]);

  return {
    type,
    text,
    isBusy,
    error,
    answer,
    history: entries,
    edit,
    chooseType(next: IdentifierType) {
      setType(next);
      edit('');
    },
    search: () => void performSearch(type, text),
    /** The field keeps its text. */
    searchAgain({ type: kind, value }: SearchHistoryEntry) {
      setType(kind);
      void performSearch(kind, value);
    },
    goBack,
    clearHistory: history.clear,
  };
}
