import type { MediaChunk } from './envelope';

export const MEDIA_CHUNK_CHARS = 131072;
export const MEDIA_MAX_BYTES = 4194304;
/** As many chunks as the largest file that anybody sends. */
const mostChunks = Math.ceil(((MEDIA_MAX_BYTES / 3) * 4) / MEDIA_CHUNK_CHARS);

export interface AssembledMedia extends Pick<MediaChunk, 'id' | 'mime' | 'name' | 'dur' | 'ot' | 'dm' | 'fw' | 'g'> {
  b64: string;
}

export function chunkBase64(b64: string, size = MEDIA_CHUNK_CHARS): string[] {
  const chunks = [];
  for (let at = 0; at < b64.length; at += size) chunks.push(b64.slice(at, at + size));
  return chunks.length ? chunks : [''];
}

export const dataUri = (mime: string, b64: string) => `data:${mime};base64,${b64}`;

interface Pending {
  total: number;
  media: Omit<AssembledMedia, 'b64'>;
  parts: Map<number, string>;
}

/** Puts photos, videos and voice notes together again. Their chunks come in any order, mixed with others. */
export class MediaAssembler {
  #pending = new Map<string, Pending>();

  /** The whole file once its last chunk is there. Nobody can add to the file of another sender. */
  add(chunk: MediaChunk, sender: string): AssembledMedia | undefined {
    const { id, seq, total, data, mime, name, dur, ot, dm, fw, g } = chunk;
    if (!Number.isInteger(total) || total < 1 || total > mostChunks) return undefined;
    if (!Number.isInteger(seq) || seq < 0 || seq >= total || data.length > MEDIA_CHUNK_CHARS) return undefined;

    const key = keyOf(id, sender);
    const pending = this.#pending.get(key) ?? {
      total,
      media: { id, mime, name, dur, ot, dm, fw, g },
      parts: new Map(),
    };
    this.#pending.set(key, pending);
    const { media, parts } = pending;
    media.dur ??= dur;
    media.ot ??= ot;
    media.dm ??= dm;
    media.fw ??= fw;
    if (seq < pending.total) parts.set(seq, data);
    if (parts.size < pending.total) return undefined;

    this.#pending.delete(key);
    const b64 = Array.from({ length: pending.total }, (_, index) => parts.get(index)).join('');
    return { ...media, b64 };
  }

  forget(id: string, sender: string) {
    this.#pending.delete(keyOf(id, sender));
  }

  clear() {
    this.#pending.clear();
  }
}

const keyOf = (id: string, sender: string) => JSON.stringify([sender, id]);
