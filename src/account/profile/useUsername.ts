/*
 * Edits a username in two stages: an effect asks the back end about each well-formed candidate
 * after a short pause in typing, and save sends the one that stands. The check only informs the
 * user and can block the button; the back end decides again on saving. A success goes to the
 * shared profile, then to the session's record, and only then to onSaved.
 */
import { useEffect, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { changeUsername, checkUsername } from '#/api/account';
import { useT } from '#/i18n';
import { useChange } from '#/ui/loading';
import { isUsernameValidFormat, normaliseUsername, USERNAME_MAX, USERNAME_MIN } from '#/ui/usernames';
import type { Profile } from './useProfile';

const CHECK_DELAY_MS = 400;

/** The same in every language. */
const REFUSALS = new Map<string | undefined, string>([
  ['taken', 'That username is already taken. Try another.'],
  ['reserved', 'That username is reserved and cannot be used. Try another.'],
  ['already_changed', 'Your free username change has already been used. Contact support to change it again.'],
]);
const WRONG_FORM = `Usernames are ${USERNAME_MIN} to ${USERNAME_MAX} characters, start with a letter, and use lowercase letters, numbers, and single underscores.`;

/**
 * Any other status, or none because the check failed, leaves saving possible.
 */
const UNAVAILABLE = ['taken', 'reserved', 'invalid'];

/** The editor of the username: checks a candidate while it is typed, and saves it. */
export function useUsername({ account, patch }: Profile, onSaved: () => void) {
  const t = useT();
  const { token, updateCachedUser } = useAuth();
  const [candidate, setCandidate] = useState('');
  /** The last answer about a candidate; it holds until the next one. */
  const [status, setStatus] = useState<string | null>(null);
  const [isChecking, setChecking] = useState(false);
  const { isBusy: isSaving, make } = useChange();
  const [message, setMessage] = useState<string | null>(null);
  const isValid = isUsernameValidFormat(candidate);

  useEffect(() => {
    const mustAsk = isValid && token !== null;
    setChecking(mustAsk);
    if (!mustAsk) return setStatus(null);
    // Each effect run has its own flag. When "ann" is followed by "anna", a late answer about
    // "ann" finds its flag false and is dropped.
    let isCurrent = true;
    const timer = setTimeout(async () => {
      // A failed check becomes null, which clears the status instead of showing an error.
      const answer = await checkUsername(token, candidate).catch(() => null);
      if (!isCurrent) return;
      setStatus(answer?.status ?? null);
      setChecking(false);
    }, CHECK_DELAY_MS);
    // Clearing the timer stops a request that has not begun; the flag silences one that has.
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [candidate, isValid, token]);

  async function save() {
    if (!token) return;
    if (!isValid) {
      const limits = { USERNAME_MIN, USERNAME_MAX };
      return setMessage(t('account.usernames_are_usernamemin_to_usernamemax', limits));
    }
    // Her own name is no change, and leaves her the free one.
    if (candidate === account.username) return onSaved();
    setMessage(null);
    const outcome = await make(changeUsername(token, candidate), candidate);
    if (!outcome) return;
    if (outcome.end !== 'done') {
      const { code, message: words } = outcome.error;
      // Known codes come first, then the error's own words; an empty message falls back to the
      // rule on the form.
      return setMessage(REFUSALS.get(code) ?? (words || WRONG_FORM));
    }
    // The free change is marked as used here, so the views sharing the profile know without a
    // reload.
    patch({ username: candidate, usernameChangeAvailable: false });
    await updateCachedUser(token, { username: candidate });
    onSaved();
  }

  return {
    candidate,
    type: (typed: string) => setCandidate(normaliseUsername(typed)),
    status,
    isValid,
    isChecking,
    isSaving,
    canSave: isValid && !UNAVAILABLE.includes(status ?? ''),
    message,
    save,
  };
}
