const MINUTE_S = 60;
const HOUR_S = 60 * MINUTE_S;
const DAY_S = 24 * HOUR_S;
const WEEK_S = 7 * DAY_S;

const dateFormat = { day: 'numeric', month: 'short' } as const;

/** The compact age of a story: "now", "5m", "3h", "2d", "4w", then its date. Empty for what is no time. */
export function relativeTime(time: string, now = Date.now()): string {
  const then = Date.parse(time);
  if (Number.isNaN(then)) return '';
  const seconds = Math.max(0, Math.floor((now - then) / 1000));
  if (seconds < 45) return 'now';
  if (seconds < HOUR_S) return `${Math.max(1, Math.floor(seconds / MINUTE_S))}m`;
  if (seconds < DAY_S) return `${Math.floor(seconds / HOUR_S)}h`;
  if (seconds < WEEK_S) return `${Math.floor(seconds / DAY_S)}d`;
  if (seconds < 5 * WEEK_S) return `${Math.floor(seconds / WEEK_S)}w`;
  return new Date(then).toLocaleDateString(undefined, dateFormat);
}

const PREVIEW_LENGTH = 280;

/** The beginning of a long story; a shorter one is null, since it shows whole. */
export function previewOf(body: string): string | null {
  if (body.length <= PREVIEW_LENGTH) return null;
  const halfCharacter = /[\uD800-\uDBFF]$/;
  return `${body.slice(0, PREVIEW_LENGTH).replace(halfCharacter, '').trimEnd()}…`;
}

export const LONGEST_STORY = 2000;
export const LONG_STORY = 1800;

export const canSend = (text: string) => text.trim() !== '' && text.trim().length <= LONGEST_STORY;

interface Badge {
  text: string;
  color: 'success' | 'soon' | 'dangerText' | 'textMuted';
  action?: 'delete' | 'clear';
}

const BADGES = new Map<string, Badge>([
  ['approved', { text: 'Live', color: 'success', action: 'delete' }],
  ['pending', { text: 'In review', color: 'soon', action: 'delete' }],
  ['auto_held', { text: 'In review', color: 'soon', action: 'delete' }],
  ['auto_hidden', { text: 'Under review', color: 'soon', action: 'delete' }],
  ['rejected', { text: 'Not approved', color: 'dangerText', action: 'delete' }],
  ['taken_down', { text: 'Removed', color: 'dangerText', action: 'clear' }],
  ['removed_by_author', { text: 'Deleted', color: 'textMuted', action: 'clear' }],
]);

/** How a story's state is shown to its writer, and what the writer can do with it. */
export const badgeOf = (state = ''): Badge => BADGES.get(state) ?? { text: state, color: 'textMuted' };
