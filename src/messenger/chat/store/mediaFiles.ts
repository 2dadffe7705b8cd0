import { base64ToBytes, bytesToBase64 } from '#/platform/crypto';
import type { ChatMedia } from '../../core/media';
import { newMsgId } from '../../core/messages';
import type { AccountRecords } from '../../core/recordStore';
import type { KeptMedia } from '../records';
import type { RecordWriter } from './recordWriter';

const FILE_PREFIX = 'media-';

/** Photos and voice notes, each in a sealed file of its own. A file belongs to one row and goes with it. */
export class MediaFiles {
  /** Files that are still being written. */
  private unwritten = new Map<string, Uint8Array>();

  constructor(
    private readonly records: AccountRecords,
    private readonly writer: RecordWriter,
  ) {}

  /** Fails when the content is not base64 text. */
  keep({ mime, b64, name, durationMs }: ChatMedia): KeptMedia {
    const file = FILE_PREFIX + newMsgId();
    const content = base64ToBytes(b64);
    this.unwritten.set(file, content);
    this.writer.add(file, 'file', async () => {
      const bytes = this.unwritten.get(file);
      if (bytes) await this.records.saveFile(file, bytes);
      this.unwritten.delete(file);
    });
    return { mime, file, size: content.length, ...(name && { name }), ...(durationMs && { durationMs }) };
  }

  /** Null when the file is gone or damaged. */
  read = async ({ file, size: _, ...about }: KeptMedia): Promise<ChatMedia | null> => {
    const bytes = this.unwritten.get(file) ?? (await this.records.loadFile(file));
    return bytes && { ...about, b64: bytesToBase64(bytes) };
  };

  remove(file: string) {
    this.unwritten.delete(file);
    this.writer.add(file, 'removal', () => this.records.removeFile(file));
  }

  /** Removes files without a row, left over when the app ended between two writes. */
  async removeAllBut(used: Set<string>) {
    for (const file of await this.records.fileNames()) {
      if (file.startsWith(FILE_PREFIX) && !used.has(file)) this.remove(file);
    }
  }
}
