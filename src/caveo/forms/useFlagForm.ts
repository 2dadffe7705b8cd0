import { useEffect, useState } from 'react';
import { ApiError } from '#/api/http';
import { useT } from '#/i18n';
import { getMyReports } from '../client';
import { messageOf } from '../messages';
import { useLoaded } from '../useLoaded';
import { IDENTIFIER_OPTIONS, type IdentifierType } from '../vocabulary';
import { complaintOf, type FlagFields, type Problem } from './rules';

const LATEST = 3;

export interface FlagFormParams {
  prefillType?: string;
  prefillValue?: string;
}

interface FlagForm<Fields extends FlagFields> {
  flagType: 'red' | 'green';
  empty: Fields;
  problemOf: (fields: Fields) => Problem | null;
  send: (token: string, fields: Fields) => Promise<unknown>;
  signedOut: Problem;
}

const latestRed = (token: string) => getMyReports(token, 'red', LATEST);
const latestGreen = (token: string) => getMyReports(token, 'green', LATEST);

/** A form that files a flag: its fields, what is wrong with them, and the member's latest flags. */
export function useFlagForm<Fields extends FlagFields>(form: FlagForm<Fields>, params: FlagFormParams | undefined) {
  const t = useT();
  const { token, value: latest, reload } = useLoaded(form.flagType === 'red' ? latestRed : latestGreen);
  const [fields, setFields] = useState(form.empty);
  const [isBusy, setBusy] = useState(false);
  const [message, setMessage] = useState<string | null>(null);
  const [isSubmitted, setSubmitted] = useState(false);

  const change = (changes: Partial<Fields> | ((current: Fields) => Partial<Fields>)) =>
    setFields((current) => ({ ...current, ...(typeof changes === 'function' ? changes(current) : changes) }));

  useEffect(() => {
    const type = IDENTIFIER_OPTIONS.find((option) => option.type === params?.prefillType)?.type;
    if (type && params?.prefillValue) change({ type, value: params.prefillValue } as Partial<Fields>);
  }, [params]);

  const say = ({ key, label }: Problem) => setMessage(t(key, label && { activeLabel: t(label) }));

  async function submit() {
    const problem = form.problemOf(fields);
    if (problem) return say(problem);
    if (!token) return say(form.signedOut);
    setMessage(null);
    setBusy(true);
    try {
      await form.send(token, fields);
      setSubmitted(true);
      reload();
    } catch (error) {
      setMessage((error instanceof ApiError && complaintOf(error.details)) || messageOf(error));
    }
    setBusy(false);
  }

  return {
    fields,
    change,
    chooseType: (type: IdentifierType) => change({ type, value: '' } as Partial<Fields>),
    isBusy,
    message,
    submit,
    isSubmitted,
    startAgain() {
      setFields(form.empty);
      setMessage(null);
      setSubmitted(false);
    },
    /** null until they have loaded. */
    latest: latest?.reports ?? null,
  };
}
