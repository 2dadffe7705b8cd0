import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useRef, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { ApiError, messageOf } from '#/api/http';
import { type TextKey, useT } from '#/i18n';
import { useDraft } from '#/ui/drafts';
import { useLoaded } from '#/ui/loading';
import { showToast } from '#/ui/toast';
import { getMyReports } from '../client';
import { noteFiledFlag } from '../filedFlags';
import { isSameSubject, type Subject } from '../subjects';
import { IDENTIFIER_OPTIONS, type IdentifierType } from '../vocabulary';
import { type FlagDrafts, openDraft, withoutDraft } from './drafts';
import type { ProblemTexts } from './FormProblems';
import { complaintOf, type FieldName, type FlagFields, type Problem } from './rules';

const LATEST = 3;

interface FlagFormParams {
  prefillType?: string;
  prefillValue?: string;
}

interface FlagForm<Fields extends FlagFields> {
  flagType: 'red' | 'green';
  empty: Fields;
  problemsOf: (fields: Fields) => Problem[];
  send: (token: string, fields: Fields) => Promise<unknown>;
  signedOut: TextKey;
  submitted: TextKey;
}

/** How the newest flag is getting on. It outlives the page, as the drafts do. */
interface Sending {
  /** Another record for each flag that is sent; null when none is on its way. */
  turn: object | null;
  /** Why one could not be sent, for the draft about the same client. */
  failure: { about: Subject; message: string } | null;
}

const IDLE: Sending = { turn: null, failure: null };

/** A form that files a flag: its fields, what is wrong with them, and the member's latest flags. */
export function useFlagForm<Fields extends FlagFields>(form: FlagForm<Fields>, params: FlagFormParams | undefined) {
  const { flagType, empty } = form;
  const t = useT();
  const { token } = useAuth();
  const { value: latest, reload } = useLoaded((current) => getMyReports(current, flagType, LATEST));
  const { value: drafts, update } = useDraft<FlagDrafts<Fields>>(`caveo.flags.${flagType}`, []);
  const fields = drafts[0] ?? empty;
  const sending = useDraft<Sending>(`caveo.flags.${flagType}.sending`, IDLE);
  const { turn, failure } = sending.value;
  const [problems, setProblems] = useState<ProblemTexts>({});
  const [firstProblem, setFirstProblem] = useState<{ field: FieldName } | null>(null);
  const [isSubmitted, setSubmitted] = useState(false);

  /** What was wrong with a field is forgotten when the field changes. */
  function change(changes: Partial<Fields> | ((current: Fields) => Partial<Fields>)) {
    let made: Partial<Fields> = {};
    update(([current = empty, ...others]) => {
      made = typeof changes === 'function' ? changes(current) : changes;
      return [{ ...current, ...made }, ...others];
    });
    setProblems((all) => Object.fromEntries(Object.entries(all).filter(([field]) => !(field in made))));
  }

  useEffect(() => {
    const type = IDENTIFIER_OPTIONS.find((option) => option.type === params?.prefillType)?.type;
    const value = params?.prefillValue;
    if (type && value) update((all) => openDraft(all, empty, { type, value }));
  }, [params]);

  /** Once she has left the form, a toast tells what has become of the flag. */
  const isInFront = useRef(false);
  useFocusEffect(
    useCallback(() => {
      isInFront.current = true;
      return () => {
        isInFront.current = false;
      };
    }, []),
  );

  function complain(found: [FieldName, string][]) {
    setProblems(Object.fromEntries(found));
    setFirstProblem(found[0] ? { field: found[0][0] } : null);
  }

  async function submit() {
    sending.set(IDLE);
    const found = form.problemsOf(fields);
    complain(found.map(({ field, key, label }) => [field, t(key, label && { activeLabel: t(label) })]));
    if (found.length > 0) return;
    const fail = (message: string) => sending.set({ turn: null, failure: { about: fields, message } });
    if (!token) return fail(t(form.signedOut));
    const mine = {};
    sending.set({ turn: mine, failure: null });
    /** Not once the session has ended: the next user of this phone learns nothing of it. */
    const isHers = () => sending.get().turn === mine;
    try {
      await form.send(token, fields);
      if (!isHers()) return;
      sending.set(IDLE);
      update((all) => withoutDraft(all, fields));
      noteFiledFlag(fields);
      setSubmitted(true);
      if (!isInFront.current) showToast(t(form.submitted));
      void reload();
    } catch (error) {
      if (!isHers()) return;
      const complaint = error instanceof ApiError ? complaintOf(error.details) : null;
      const message = complaint?.message ?? messageOf(error);
      if (!isInFront.current) showToast(`${t(`caveoNav.${flagType}_flag`)}: ${message}`);
      if (!isInFront.current || !complaint?.field) return fail(message);
      sending.set(IDLE);
      complain([[complaint.field, complaint.message]]);
    }
  }

  return {
    fields,
    change,
    chooseType: (type: IdentifierType) => change({ type, value: '' } as Partial<Fields>),
    isBusy: turn !== null,
    /** What the form's page needs to know of a refusal. */
    refusal: {
      message: failure && isSameSubject(failure.about, fields) ? failure.message : null,
      problems,
      firstProblem,
    },
    submit,
    isSubmitted,
    startAgain: () => setSubmitted(false),
    /** null until they have loaded. */
    latest: latest?.reports ?? null,
  };
}
