import { useEffect, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { ApiError, messageOf } from '#/api/http';
import { type TextKey, useT } from '#/i18n';
import { useDraft } from '#/ui/drafts';
import { useLoaded } from '#/ui/loading';
import { getMyReports } from '../client';
import { noteFiledFlag } from '../filedFlags';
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
}

/** A form that files a flag: its fields, what is wrong with them, and the member's latest flags. */
export function useFlagForm<Fields extends FlagFields>(form: FlagForm<Fields>, params: FlagFormParams | undefined) {
  const { flagType, empty } = form;
  const t = useT();
  const { token } = useAuth();
  const { value: latest, reload } = useLoaded((current) => getMyReports(current, flagType, LATEST));
  const { value: drafts, update } = useDraft<FlagDrafts<Fields>>(`caveo.flags.${flagType}`, []);
  const fields = drafts[0] ?? empty;
  const [isBusy, setBusy] = useState(false);
  const [message, setMessage] = useState<string | null>(null);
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

  function complain(found: [FieldName, string][]) {
    setProblems(Object.fromEntries(found));
    setFirstProblem(found[0] ? { field: found[0][0] } : null);
  }

  async function submit() {
    setMessage(null);
    const found = form.problemsOf(fields);
    complain(found.map(({ field, key, label }) => [field, t(key, label && { activeLabel: t(label) })]));
    if (found.length > 0) return;
    if (!token) return setMessage(t(form.signedOut));
    setBusy(true);
    try {
      await form.send(token, fields);
      update((all) => withoutDraft(all, fields));
      noteFiledFlag();
      setSubmitted(true);
      void reload();
    } catch (error) {
      const complaint = error instanceof ApiError ? complaintOf(error.details) : null;
      if (complaint?.field) complain([[complaint.field, complaint.message]]);
      else setMessage(complaint?.message ?? messageOf(error));
    }
    setBusy(false);
  }

  return {
    fields,
    change,
    chooseType: (type: IdentifierType) => change({ type, value: '' } as Partial<Fields>),
    isBusy,
    /** What the form's page needs to know of a refusal. */
    refusal: { message, problems, firstProblem },
    submit,
    isSubmitted,
    startAgain: () => setSubmitted(false),
    /** null until they have loaded. */
    latest: latest?.reports ?? null,
  };
}
