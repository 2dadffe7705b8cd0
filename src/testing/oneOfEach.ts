import { createHash } from 'node:crypto';
import type { Owner, Rows } from '../platform/kept.ts';

/** These say what is still to be done. */
const MARKS = ['wipeUnfinished.{id}', 'deletion.{hash}', 'kestrava_push_token_stale'];

/** The name of one value for each row of a list, as this user's app stores it, with its owner. */
export function oneOfEach(rows: Rows, userId: string): [name: string, owner: Owner][] {
  const hash = createHash('sha256').update(userId).digest('hex').slice(0, 16);
  return Object.entries(rows)
    .filter(([row]) => !MARKS.includes(row))
    .map(([row, owner]) => [row.replace('{id}', userId).replace('{hash}', hash).replace('*', 'one'), owner]);
}
