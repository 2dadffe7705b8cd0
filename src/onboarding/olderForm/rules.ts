import { translate } from '#/i18n';
import { dateOfBirthFault } from '#/ui/dateOfBirth';
import { USERNAME_MIN, USERNAME_PATTERN } from '#/ui/usernames';
import { isEmail, PASSWORD_MIN } from '../rules';

export const GENDERS = [
  { value: 'female', label: 'Female' },
  { value: 'male', label: 'Male' },
  { value: 'trans_woman', label: 'Trans woman' },
  { value: 'trans_man', label: 'Trans man' },
] as const;

/** What is known about the handle in the field. */
export type HandleStatus = 'idle' | 'short' | 'invalid' | 'checking' | 'available' | 'taken' | 'reserved' | 'error';

export interface Details {
  displayName: string;
  handle: string;
  handleStatus: HandleStatus;
  email: string;
  password: string;
  dateOfBirth: string;
  gender: string | null;
}

const REFUSED: readonly HandleStatus[] = ['taken', 'reserved', 'invalid'];

export const HANDLE_HINTS: Record<HandleStatus, { text: string; color?: 'dangerText' | 'success' }> = {
  idle: { text: '3 to 20 characters. Lowercase letters, numbers and single underscores, starting with a letter.' },
  short: { text: 'Keep going. Handles are at least 3 characters.' },
  invalid: { text: 'Letters, numbers and single underscores only, starting with a letter.', color: 'dangerText' },
  checking: { text: 'Checking availability...' },
  available: { text: 'That handle is available.', color: 'success' },
  taken: { text: 'That handle is taken. Try another.', color: 'dangerText' },
  reserved: { text: 'That handle is reserved. Try another.', color: 'dangerText' },
  error: { text: "Could not check that just now. You can continue and we'll confirm it when you submit." },
};

/** What is wrong with the first page, and with which of its fields. */
export interface DetailsFault {
  text: string;
  field?: keyof Details;
}

export const handleRefused = (): DetailsFault => ({
  text: 'That handle is not available. Please choose another.',
  field: 'handle',
});

/** Checks a handle's form; only "ok" is worth a request to the server. */
export function handleClass(handle: string): 'idle' | 'short' | 'invalid' | 'ok' {
  if (!handle) return 'idle';
  if (handle.length < USERNAME_MIN) return 'short';
  return USERNAME_PATTERN.test(handle) ? 'ok' : 'invalid';
}

/** What the back end's answer about a handle means; whatever it gives as a reason, the handle is not free. */
export function handleStatusFrom({ available, reason }: { available?: boolean; reason?: string }): HandleStatus {
  if (available === true) return 'available';
  return reason === 'reserved' || reason === 'invalid' ? reason : 'taken';
}

/** The first field that is missing or wrong. */
export function detailsFault(details: Details, now: number): DetailsFault | null {
  const { displayName, handle, handleStatus, email, password, dateOfBirth, gender } = details;
  if (!displayName.trim()) return { text: 'Please enter a display name.', field: 'displayName' };
  if (handleClass(handle) !== 'ok')
    return {
      text: 'Please choose a handle: 3 to 20 characters, letters, numbers and single underscores.',
      field: 'handle',
    };
  if (REFUSED.includes(handleStatus)) return handleRefused();
  if (!isEmail(email)) return { text: 'Please enter a valid email address.', field: 'email' };
  if (password.length < PASSWORD_MIN) return { text: 'Password must be at least 8 characters.', field: 'password' };
  const dateFault = dateOfBirthFault(dateOfBirth.trim(), now);
  // This form speaks English in every language.
  if (dateFault) return { text: translate('en', dateFault), field: 'dateOfBirth' };
  return gender ? null : { text: 'Please select your gender.', field: 'gender' };
}
