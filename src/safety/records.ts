import { ForeignAnswer, speaksOf } from '#/api/http';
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
  if (!Array.isArray(value)) throw new ForeignAnswer();
  return value.flatMap((entry) => readRecord<Entry>(entry, texts) ?? []);
}

/** What an answer holds under this name; null where there is nothing to tell. */
export function readMember(answer: unknown, name: string): unknown {
  const record = answer as Record<string, unknown> | null;
  if (!record || !speaksOf(record, name)) throw new ForeignAnswer();
  return record[name] ?? null;
}
