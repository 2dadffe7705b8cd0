import type { MediaChunk } from './envelope';
import { isText, positive } from './fields';

export const MEDIA_CHUNK_CHARS = 131072;
export const MEDIA_MAX_BYTES = 4194304;
/** As many chunks as the largest file that anybody sends. */
const MOST_CHUNKS = Math.ceil(((MEDIA_MAX_BYTES / 3) * 4) / MEDIA_CHUNK_CHARS);

/** A photo or voice note with its content. A type that begins with "audio/" is a voice note. */
export interface ChatMedia {
  mime: string;
  b64: string;
  name?: string;
  durationMs?: number;
}

export interface AssembledMedia extends Pick<MediaChunk, 'id' | 'mime' | 'name' | 'dur' | 'ot' | 'dm' | 'fw' | 'g'> {
  b64: string;
}

export function chunkBase64(b64: string, size = MEDIA_CHUNK_CHARS): string[] {
  const chunks = [];
  for (let at = 0; at < b64.length; at += size) chunks.push(b64.slice(at, at + size));
  return chunks.length ? chunks : [''];
}

export const dataUri = (mime: string, b64: string) => `data:${mime};base64,${b64}`;

/** What one sender may leave unfinished: the chunks of ten of the largest files. */
const MOST_HELD_CHUNKS = 10 * MOST_CHUNKS;
/** The longest id, type and name accepted. */
const LONGEST_NAME_CHARS = 250;

interface Pending {
  total: number;
  media: Omit<AssembledMedia, 'b64'>;
  parts: Map<number, string>;
}

/** Puts photos, videos and voice notes together again. Their chunks come in any order, mixed with others. */
export class MediaAssembler {
  /** By sender and id, so that a peer cannot add to another peer's file. */
  private senders = new Map<string, Map<string, Pending>>();

  /** The whole file once its last chunk is there. */
  add(chunk: MediaChunk, sender: string): AssembledMedia | undefined {
    const { id, seq, total, data, mime, ot, dm, fw, g } = chunk;
    if (!Number.isInteger(total) || total < 1 || total > MOST_CHUNKS) return undefined;
    if (!Number.isInteger(seq) || seq < 0 || seq >= total || data.length > MEDIA_CHUNK_CHARS) return undefined;
    if ([id, mime, g ?? ''].some((text) => text.length > LONGEST_NAME_CHARS)) return undefined;
    // The parser does not check these fields.
    const name = isText(chunk.name) ? chunk.name.slice(0, LONGEST_NAME_CHARS) : undefined;
    const dur = positive(chunk.dur);

    const files = this.senders.get(sender) ?? new Map<string, Pending>();
    this.senders.set(sender, files);
    const pending = files.get(id) ?? { total, media: { id, mime, name, dur, ot, dm, fw, g }, parts: new Map() };
    files.set(id, pending);
    const { media, parts } = pending;
    media.dur ??= dur;
    media.ot ??= ot;
    media.dm ??= dm;
    media.fw ??= fw;
    if (seq < pending.total) parts.set(seq, data);
    if (parts.size < pending.total) {
      forgetOldest(files);
      return undefined;
    }

    files.delete(id);
    const b64 = Array.from({ length: pending.total }, (_, index) => parts.get(index)).join('');
    return { ...media, b64 };
  }

  forget(id: string, sender: string) {
    this.senders.get(sender)?.delete(id);
  }

  clear() {
    this.senders.clear();
  }
}

function forgetOldest(files: Map<string, Pending>) {
  let held = [...files.values()].reduce((sum, { parts }) => sum + parts.size, 0);
  for (const [id, { parts }] of files) {
    if (held <= MOST_HELD_CHUNKS) return;
    files.delete(id);
    held -= parts.size;
  }
}
