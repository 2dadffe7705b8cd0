import { useRoute } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import type { ApiError } from '#/api/http';
import type { Change } from '#/api/outcome';
import { type TextKey, useT } from '#/i18n';
import { order } from '#/navigation';
import { useDraft } from '#/ui/drafts';
import { useLoaded, useSending } from '#/ui/loading';
import { showToast } from '#/ui/toast';
import { type ClientReport, getMyReports } from '../client';
import { isSameSubject, lastFlagged } from '../subjects';
import { IDENTIFIER_OPTIONS, type IdentifierType } from '../vocabulary';
import { afterSending, type FlagDrafts, openDraft } from './drafts';
import type { FieldProblem } from './FormState';
import { complaintOf, type FlagFields, type Problem } from './rules';

const LATEST = 3;

const wordsOf = ({ details, message }: ApiError) => complaintOf(details)?.message ?? message;

/** Tells one flag from another. Of a photo the name is enough: its content is a text of megabytes. */
const summaryOf = (fields: FlagFields) => JSON.stringify(fields, (name, value) => (name === 'uri' ? undefined : value));

interface FlagFormParams {
  prefillType?: string;
  prefillValue?: string;
}

interface FlagForm<Fields extends FlagFields> {
  flagType: 'red' | 'green';
  empty: Fields;
  problemOf: (fields: Fields) => Problem | null;
  /** `known`: the member's latest flags of this colour, where they have loaded. */
  send: (token: string, fields: Fields, known?: readonly ClientReport[]) => Change;
  signedOut: TextKey;
  submitted: TextKey;
}

/** A form that files a flag: its fields, what is wrong with them, and the member's latest flags. */
export function useFlagForm<Fields extends FlagFields>(form: FlagForm<Fields>, params: FlagFormParams | undefined) {
  const { flagType, empty } = form;
  const t = useT();
  const { token } = useAuth();
  const { value: latest, reload } = useLoaded(getMyReports, flagType, LATEST);
  const { value: drafts, update } = useDraft<FlagDrafts<Fields>>(`caveo.flags.${flagType}`, []);
  const fields = drafts[0] ?? empty;
  const sending = useSending(`caveo.flags.${flagType}`);
  const [isSignedOut, setSignedOut] = useState(false);
  const [problem, setProblem] = useState<FieldProblem | null>(null);
  const [isSubmitted, setSubmitted] = useState(false);

  const isLocked = sending.underWay !== null && isSameSubject(JSON.parse(sending.underWay), fields);

  /** What was wrong with a field is forgotten when the field changes. */
  function change(changes: Partial<Fields> | ((current: Fields) => Partial<Fields>)) {
    if (isLocked) return;
    let made: Partial<Fields> = {};
    update(([current = empty, ...others]) => {
      made = typeof changes === 'function' ? changes(current) : changes;
      return [{ ...current, ...made }, ...others];
    });
    setProblem((shown) => (shown && shown.field in made ? null : shown));
  }

  useEffect(() => {
    const type = IDENTIFIER_OPTIONS.find((option) => option.type === params?.prefillType)?.type;
    const value = params?.prefillValue;
    if (type && value) update((all) => openDraft(all, empty, { type, value }));
  }, [params]);

  /** Once she has left the form, also for a message that lies over it, a toast tells what has become of the flag. */
  const { key: page } = useRoute();
  const isInSight = () => order.page()?.key === page;

  async function submit() {
    const found = form.problemOf(fields);
    setProblem(found && { field: found.field, text: t(found.key, found.label && { activeLabel: t(found.label) }) });
    if (found) return;
    setSignedOut(!token);
    if (!token) return;
    const outcome = await sending.send(summaryOf(fields), form.send(token, fields, latest?.reports));
    if (!outcome) return;
    if (outcome.end === 'done') {
      update((all) => afterSending(all, empty, fields));
      lastFlagged.set({ type: fields.type, value: fields.value });
      setSubmitted(true);
      if (!isInSight()) showToast(t(form.submitted));
      return void reload();
    }
    const complaint = complaintOf(outcome.error.details);
    if (!isInSight()) showToast(`${t(`caveoNav.${flagType}_flag`)}: ${wordsOf(outcome.error)}`);
    else if (complaint?.field) setProblem({ field: complaint.field, text: complaint.message });
  }

  /** Above the form while it is as it was sent, unless a field says it. */
  function message(): string | null {
    if (isSignedOut && !token) return t(form.signedOut);
    const { failure } = sending;
    if (!failure || problem) return null;
    return failure.about === summaryOf(fields) ? wordsOf(failure.error) : null;
  }

  return {
    fields,
    change,
    chooseType: (type: IdentifierType) => change({ type, value: '' } as Partial<Fields>),
    isBusy: sending.isBusy,
    /** What the form's page shows of how it goes. */
    sending: { message: message(), problem, isLocked },
    submit,
    isSubmitted,
    startAgain: () => setSubmitted(false),
    /** null until they have loaded. */
    latest: latest?.reports ?? null,
  };
}
