import { apiRequest } from '#/api/client';
import { unreadable, whole } from '#/api/http';
import { idOf, isRecord } from '#/api/records';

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

/** Whether the user has done the rehearsal. Unlike other answers, this one always holds something. */
export async function getDrillDone(token: string): Promise<boolean> {
  const status = apiRequest<{ drill_done: boolean }>('/circle/status', { token });
  return (await whole(status, ({ drill_done }) => typeof drill_done === 'boolean')).drill_done;
}

/** What the answer to a call holds under this name. The back end may leave the name out where there is nothing to tell. */
export async function readMember(token: string, path: string, name: string): Promise<unknown> {
  const record = await apiRequest<unknown>(path, { token });
  if (!isRecord(record)) throw unreadable();
  return record[name] ?? null;
}
