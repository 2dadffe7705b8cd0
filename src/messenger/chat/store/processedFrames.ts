import type { Backing } from './collection';

const RECORD_NAME = 'processedEnvIds';
const REMEMBERED = 2000;
const WRITE_DELAY_MS = 2000;

/** The relay's ids of frames that were handled: it offers a frame again when its acknowledgement was lost. */
export class ProcessedFrames {
  /** Oldest first. */
  private ids = new Set<string>();
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly backing: Backing) {}

  async load() {
    const stored = await this.backing.records.loadSecure<string[]>(RECORD_NAME);
    if (Array.isArray(stored)) this.ids = new Set(stored.slice(-REMEMBERED));
  }

  has = (id: string) => this.ids.has(id);

  add(id: string) {
    if (this.ids.has(id)) return;
    this.ids.add(id);
    for (const oldest of this.ids) {
      if (this.ids.size <= REMEMBERED) break;
      this.ids.delete(oldest);
    }
    this.timer ??= setTimeout(() => this.write(), WRITE_DELAY_MS);
  }

  clear() {
    this.ids.clear();
    this.write();
  }

  close() {
    clearTimeout(this.timer);
  }

  private write() {
    clearTimeout(this.timer);
    this.timer = undefined;
    const { records, writer } = this.backing;
    writer.add(RECORD_NAME, 'record', () => records.saveSecure(RECORD_NAME, [...this.ids]));
  }
}
