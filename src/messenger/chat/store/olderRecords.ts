import type { ChatMedia } from '../../core/media';
import { createPace } from '../../core/pace';
import type { AccountRecords } from '../../core/recordStore';
import type { ChatMessage, SafetyRecord } from '../records';
import type { Collection } from './collection';
import type { MediaFiles } from './mediaFiles';
import type { RecordWriter } from './recordWriter';
import { inPages, pageName, type Threads } from './threads';

export const LEGACY_PHONE_ROW_ID = 'p-from-5.8';

interface OlderRow extends Omit<ChatMessage, 'media'> {
  media?: ChatMedia;
}

/** Told of the part that is done, from 0 to 1. */
export type Progress = (part: number) => void;

interface Parts {
  records: AccountRecords;
  writer: RecordWriter;
  files: MediaFiles;
}

/**
 * Older installs keep all conversations in one record, and all groups in another, with the photos in them. Taking over
 * those of years takes its time.
 */
export async function splitWholeRecords(names: string[], parts: Parts, onProgress: Progress) {
  const stored = new Set(await parts.records.secureNames(''));
  const whole = names.filter((name) => stored.has(name));
  for (const [index, name] of whole.entries()) {
    onProgress(index / whole.length);
    await splitWholeRecord(name, parts, (part) => onProgress((index + part) / whole.length));
  }
}

/** The record is removed last, so that an interrupted start begins the split anew. */
async function splitWholeRecord(name: string, { records, writer, files }: Parts, onProgress: Progress) {
  const whole = await records.loadSecure<Record<string, OlderRow[]>>(name);
  if (typeof whole !== 'object' || whole === null) return;
  await Promise.all((await records.secureNames(`${name}/`)).map(records.removeSecure));
  const threads = Object.entries(whole).flatMap(([thread, rows]): [string, OlderRow[]][] =>
    // An odd entry costs only itself.
    Array.isArray(rows) ? [[thread, rows.filter((row) => typeof row?.id === 'string')]] : [],
  );
  const pace = createPace();
  const size = threads.reduce((sum, [, rows]) => sum + sizeOf(rows), 0);
  let done = 0;
  for (const [thread, rows] of threads) {
    const kept: ChatMessage[] = [];
    for (const row of rows) {
      await pace();
      kept.push(...withFile(row, files));
    }
    await Promise.all(inPages(kept).map((page, number) => records.saveSecure(pageName(name, thread, number), page)));
    await writer.stored();
    done += sizeOf(rows);
    onProgress(done / size);
  }
  await records.removeSecure(name);
}

/** Roughly how long the rows take: photos are the most of it. */
const sizeOf = (rows: OlderRow[]) => rows.reduce((sum, { media }) => sum + 1000 + (media?.b64?.length ?? 0), 0);

function withFile(row: OlderRow, files: MediaFiles): ChatMessage[] {
  const { media, ...rest } = row;
  if (!media?.b64) return [rest];
  try {
    return [{ ...rest, media: files.keep(media) }];
  } catch {
    // The content is damaged: the row is dropped.
    return [];
  }
}

export function addLegacyPhoneRow(messages: Threads, peer: string, ts: number) {
  if (messages.has(peer, LEGACY_PHONE_ROW_ID)) return;
  messages.append(peer, { id: LEGACY_PHONE_ROW_ID, text: '', out: false, ts, system: 'phoneChanged' });
}

/** Earlier versions noted only the last change of a peer's key, and showed it in a line of its own. */
export function convertSafetyRecords(safety: Collection<SafetyRecord>, messages: Threads, now: number) {
  for (const [peer, record] of safety.entries()) {
    if (!('changedAt' in record)) continue;
    safety.set(peer, record.changes ? { changes: record.changes } : {});
    addLegacyPhoneRow(messages, peer, now);
  }
}
