import type { TextKey } from '#/i18n';

const MINUTE_MS = 60_000;

const ago = (count: number, unit: string) => `Active ${count} ${unit}${count === 1 ? '' : 's'} ago`;

/** When a phone was last used; nothing for a moment that cannot be read. */
export function lastActiveText(lastActive: unknown, now: number): string | null {
  if (typeof lastActive !== 'number' || !Number.isFinite(lastActive)) return null;
  const minutes = Math.floor((now - lastActive) / MINUTE_MS);
  const hours = Math.floor(minutes / 60);
  const days = Math.floor(hours / 24);
  if (minutes < 2) return 'Active now';
  if (minutes < 60) return ago(minutes, 'minute');
  if (hours < 24) return ago(hours, 'hour');
  if (days === 1) return 'Active yesterday';
  return days < 30 ? ago(days, 'day') : ago(Math.floor(days / 30), 'month');
}

export interface PasswordEntries {
  current: string;
  next: string;
  repeated: string;
}

const PASSWORD_MIN = 8;

/** The first fault in the entries. The current password is checked by the back end. */
export function passwordFault({ current, next, repeated }: PasswordEntries): TextKey | null {
  if (!current || !next || !repeated) return 'account.please_fill_in_all_fields';
  if (next.length < PASSWORD_MIN) return 'account.new_password_must_be_at';
  return next === repeated ? null : 'account.new_passwords_do_not_match';
}
