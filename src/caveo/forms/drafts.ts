import type { FlagFields } from './rules';

/** Flags that have been begun and not sent, one for each client; the form shows the first. */
export type FlagDrafts<Fields extends FlagFields> = readonly Fields[];

interface Subject {
  type: FlagFields['type'];
  value: string;
}

/** Whether anything but its subject has been filled in. */
const isBegun = ({ type, value, ...answers }: FlagFields) => Object.values(answers).some((answer) => answer.length > 0);

const isAbout =
  ({ type, value }: Subject) =>
  (draft: FlagFields) =>
    draft.type === type && draft.value === value;

/** Puts the draft about `subject` first, a new one if there is none. What was begun about others stays behind it. */
export function openDraft<Fields extends FlagFields>(
  drafts: FlagDrafts<Fields>,
  empty: Fields,
  subject: Subject,
): FlagDrafts<Fields> {
  const known = drafts.find(isAbout(subject)) ?? { ...empty, ...subject };
  return [known, ...drafts.filter((draft) => draft !== known && isBegun(draft))];
}

/** What is left once a flag has been sent. */
export const withoutDraft = <Fields extends FlagFields>(drafts: FlagDrafts<Fields>, sent: Subject) =>
  drafts.filter((draft) => !isAbout(sent)(draft) && isBegun(draft));
