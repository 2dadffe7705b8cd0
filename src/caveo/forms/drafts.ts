import { isSameSubject, type Subject } from '../subjects';
import type { FlagFields } from './rules';

/** Flags that have been begun and not sent, one for each client; the form shows the first. */
export type FlagDrafts<Fields extends FlagFields> = readonly Fields[];

/** Whether anything but its subject has been filled in. */
const isBegun = ({ type, value, ...answers }: FlagFields) => Object.values(answers).some((answer) => answer.length > 0);

/**
 * Puts the draft about `subject` first: the one that was begun about him, the one that names nobody yet, or a new one.
 * What was begun about others stays behind it.
 */
export function openDraft<Fields extends FlagFields>(
  drafts: FlagDrafts<Fields>,
  empty: Fields,
  subject: Pick<FlagFields, 'type' | 'value'>,
): FlagDrafts<Fields> {
  const known = drafts.find((draft) => isSameSubject(draft, subject));
  const unnamed = known ? undefined : drafts.find(({ value }) => !value.trim());
  const others = drafts.filter((draft) => draft !== known && draft !== unnamed && isBegun(draft));
  return [known ?? { ...(unnamed ?? empty), ...subject }, ...others];
}

/** Empties the form of a flag that has been sent. What was begun about others is kept until they are opened again. */
export const afterSending = <Fields extends FlagFields>(drafts: FlagDrafts<Fields>, empty: Fields, sent: Subject) =>
  drafts
    .map((draft) => (isSameSubject(draft, sent) ? empty : draft))
    .filter((draft, index) => index === 0 || isBegun(draft));
