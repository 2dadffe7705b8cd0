const MINUTE_MS = 60_000;

/** How long ago something was, in its largest whole unit, such as "5 minutes ago". Less than a minute gives `now`. */
export function timeSince(time: number, present: number, now: string): string {
  const minutes = Math.floor(Math.max(0, present - time) / MINUTE_MS);
  const hours = Math.floor(minutes / 60);
  const [count, unit] = hours >= 24 ? [Math.floor(hours / 24), 'day'] : hours ? [hours, 'hour'] : [minutes, 'minute'];
  return count === 0 ? now : `${count} ${unit}${count === 1 ? '' : 's'} ago`;
}
