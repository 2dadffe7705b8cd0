import type { ChatMedia } from '../../core/media';
import type { AccountRecords } from '../../core/recordStore';
import type { ChatMessage, SafetyRecord } from '../records';
import type { Collection } from './collection';
import type { MediaFiles } from './mediaFiles';
import type { RecordWriter } from './recordWriter';
import { inPages, pageName, type Threads } from './threads';

export const legacyPhoneRowId = 'p-from-5.8';

interface OlderRow extends Omit<ChatMessage, 'media'> {
  media?: ChatMedia;
}

/**
 * Older installs keep all conversations in one record, with the photos in it. The record is removed last, so that an
 * interrupted start begins the split anew.
 */
export async function splitWholeRecord(
  name: string,
  { records, writer, files }: { records: AccountRecords; writer: RecordWriter; files: MediaFiles },
) {
  const whole = await records.loadSecure<Record<string, OlderRow[]>>(name);
  if (typeof whole !== 'object' || whole === null) return;
  await Promise.all((await records.secureNames(`${name}/`)).map(records.removeSecure));
  for (const [thread, rows] of Object.entries(whole)) {
    if (!Array.isArray(rows)) continue;
    const pages = inPages(rows.flatMap((row) => withFile(row, files)));
    await Promise.all(pages.map((page, number) => records.saveSecure(pageName(name, thread, number), page)));
    await writer.stored();
  }
  await records.removeSecure(name);
}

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
  if (messages.has(peer, legacyPhoneRowId)) return;
  messages.append(peer, { id: legacyPhoneRowId, text: '', out: false, ts, system: 'phoneChanged' });
}

/** Earlier versions noted only the last change of a peer's key, and showed it in a line of its own. */
export function convertSafetyRecords(safety: Collection<SafetyRecord>, messages: Threads, now: number) {
  for (const [peer, record] of safety.entries()) {
    if (!('changedAt' in record)) continue;
    safety.set(peer, record.changes ? { changes: record.changes } : {});
    addLegacyPhoneRow(messages, peer, now);
  }
}
