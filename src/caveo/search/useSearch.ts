import { useIsFocused } from '@react-navigation/native';
import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { ApiError, messageOf } from '#/api/http';
import { ignoreFailure } from '#/base/inBackground';
import { useT } from '#/i18n';
import { useReturnToApp } from '#/ui/loading';
import { useClock } from '#/ui/useClock';
import { getCaveoSession, type SearchResult, searchIdentifier } from '../client';
import { filedFlags } from '../filedFlags';
import { complaintOf } from '../forms/rules';
import { isMistyped } from '../lookup/numbers';
import { identifierIn } from '../subjects';
import type { IdentifierType } from '../vocabulary';
import { CLEAR_FOR_MS, createSearchHistory, type SearchHistoryEntry, verdictOf } from './history';

/** The answer to a search, with the text that was searched. */
export interface SearchAnswer extends SearchResult {
  searched: string;
  askedAt: number;
  /** The flags that had been filed when it was asked for. */
  filedFlags: ReturnType<typeof filedFlags.get>;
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
  const [hasSearched, setSearched] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const [answer, setAnswer] = useState<SearchAnswer | null>(null);
  const [history] = useState(createSearchHistory);
  const entries = useSyncExternalStore(history.subscribe, history.get);
  const flags = useSyncExternalStore(filedFlags.subscribe, filedFlags.get);
  const now = useClock(entries);
  const lastSearch = useRef(0);
  const handled = useRef<Prefill | undefined>(undefined);

  /** The search begun last decides what is shown, whichever answers first. */
  async function performSearch(kind: IdentifierType, typed: string) {
    const searched = identifierIn(kind, typed);
    if (!token || !searched) return;
    lastSearch.current += 1;
    const turn = lastSearch.current;
    const before = filedFlags.get();
    const askedAt = Date.now();
    setSearched(true);
    const refusal = t(`reportForm.please_enter_a_valid_${kind}`);
    if (kind === 'phone' && isMistyped(searched)) {
      setBusy(false);
      setError(refusal);
      return;
    }
    setBusy(true);
    setError(null);
    history.ask({ type: kind, value: searched });
    try {
      const result = await searchIdentifier(token, kind, searched);
      void history.add(entryOf(kind, searched, result), askedAt);
      if (turn === lastSearch.current) setAnswer({ ...result, searched, askedAt, filedFlags: before });
    } catch (failure) {
      if (turn === lastSearch.current) {
        setError(isImpossible(failure) ? refusal : messageOf(failure));
        // The button searches what stands in the field: a row of the history has left another client there.
        setType(kind);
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

  /** Puts a text into the field and searches it. An earlier answer goes at once: it would pass for the new one. */
  function begin(kind: IdentifierType, next: string) {
    goBack();
    setType(kind);
    edit(next);
    if (next) void performSearch(kind, next);
    else setSearched(false);
  }

  useEffect(() => {
    if (!params || !token || handled.current === params) return;
    handled.current = params;
    const asked = params.prefill?.trim() ?? '';
    const isOnScreen = answer?.type === 'phone' && answer.searched === asked;
    if (!isOnScreen || viewOf(answer) !== 'flagged') begin('phone', asked);
  }, [params, token]);

  /** When she comes back, a flag filed since may be about this very number, or the answer may be a night old. */
  function renewAnswer() {
    if (!answer) return;
    const isWarning = viewOf(answer) === 'flagged';
    const isOld = !isWarning && Date.now() >= answer.askedAt + CLEAR_FOR_MS;
    if (!isOld && answer.filedFlags === filedFlags.get()) return;
    const type = answer.type as IdentifierType;
    // A warning stays on the page until the new answer is there.
    if (isWarning) void performSearch(type, answer.searched);
    else begin(type, answer.searched);
  }
  const isInFront = useIsFocused();
  useEffect(() => {
    if (isInFront) renewAnswer();
  }, [isInFront]);
  useReturnToApp(renewAnswer);

  // The sign-in to the back end runs while the user types.
  useEffect(() => {
    if (token && !params?.prefill) getCaveoSession(token).catch(ignoreFailure);
  }, [token]);

  return {
    type,
    text,
    isBusy,
    hasSearched,
    error,
    answer,
    history: entries.map((entry) => ({ ...entry, verdict: verdictOf(entry, now, flags) })),
    edit,
    chooseType(next: IdentifierType) {
      setType(next);
      edit('');
    },
    search: () => void performSearch(type, text),
    /** The field keeps its text, and with it its kind. */
    searchAgain: ({ type: kind, value }: SearchHistoryEntry) => void performSearch(kind, value),
    goBack,
    clearHistory: history.clear,
  };
}
