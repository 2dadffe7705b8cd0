import { apiRequest } from '#/api/client';
import { unreadable } from '#/api/http';
import { idOf, isRecord } from '#/api/records';

/** The back end's reads may be behind its changes. For so long, what a change has answered counts for more. */
export const READS_LAG_MS = 30_000;

type Fields<Entry> = (keyof Entry & string)[];

/**
 * A record of the back end that screens can draw whatever it holds: of `texts`, what is no text reads as missing. Null
 * for what is no record or has no id.
 */
export function readRecord<Entry extends { id: string }>(value: unknown, texts: Fields<Entry>): Entry | null {
  if (!isRecord(value)) return null;
  const id = idOf(value.id);
  if (!id) return null;
  const odd = texts.filter((name) => value[name] != null && typeof value[name] !== 'string');
  return { ...value, ...Object.fromEntries(odd.map((name) => [name, null])), id } as unknown as Entry;
}

/** The readable records of a list. Anything but a list fails: it does not mean that the list is empty. */
export function readRecords<Entry extends { id: string }>(value: unknown, texts: Fields<Entry>): Entry[] {
  if (!Array.isArray(value)) throw unreadable();
  return value.flatMap((entry) => readRecord<Entry>(entry, texts) ?? []);
}

/** What the answer to a call holds under this name. The back end may leave the name out where there is nothing to tell. */
export async function readMember(token: string, path: string, name: string): Promise<unknown> {
  const record = await apiRequest<unknown>(path, { token });
  if (!isRecord(record)) throw unreadable();
  return record[name] ?? null;
}

/** Whether the user has done the rehearsal. Only a plain no keeps her from a check-in. */
export const getDrillDone = async (token: string): Promise<boolean> =>
  (await readMember(token, '/circle/status', 'drill_done')) !== false;
