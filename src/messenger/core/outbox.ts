import type { AccountRecords } from './recordStore';
import type { SendFrame } from './relay';

const OUTBOX_MAX = 200;

/** Where a frame was going that had to make room for newer ones. */
export interface DroppedFrame {
  to: string;
  toDevice?: string;
  id?: string;
}

interface Entry {
  /** Counts on over restarts; its remainder names the record that keeps the frame. */
  seq: number;
  frame: SendFrame;
}

type OutboxOptions = {
  records: AccountRecords;
  userId: string;
  onDropped(frame: DroppedFrame): void;
};

/** The frames that wait for a connection, oldest first. They outlive the app; each has a secure record of its own. */
export class Outbox {
  #entries: Entry[] = [];
  #next = 0;
  /** False while what an earlier run left cannot be read: nothing may be written over it then. */
  #kept = false;
  /** While frames go out, those that join the end push nobody out. */
  #passing = false;

  constructor(private readonly options: OutboxOptions) {}

  async load() {
    try {
      const slots = Array.from({ length: OUTBOX_MAX }, (_, slot) => slot);
      const stored = await Promise.all(slots.map((slot) => this.options.records.loadSecure<Entry>(this.#name(slot))));
      this.#kept = true;
      for (const entry of stored.filter((held) => held !== null).sort((a, b) => a.seq - b.seq)) {
        this.#next = entry.seq + 1;
        // A call from before the restart is over: nobody's phone should ring for it.
        if (entry.frame.callKind === 'call') this.#write(entry.seq, null);
        else this.#entries.push(entry);
      }
    } catch {
      this.#kept = false;
    }
  }

  get first(): SendFrame | undefined {
    return this.#entries[0]?.frame;
  }

  add(frame: SendFrame) {
    const entry = { seq: this.#next++, frame };
    this.#entries.push(entry);
    while (this.#entries.length > OUTBOX_MAX && !this.#passing) this.#drop();
    this.#write(entry.seq, entry);
  }

  /**
   * Hands the oldest frame to `send` once no record of it is left: a frame that went out twice could break the session
   * of an older peer. Where `send` refuses it, the frame stays first in the queue and the answer is false.
   */
  async pass(send: (frame: SendFrame) => boolean): Promise<boolean> {
    const entry = this.#entries[0];
    if (!entry) return false;
    this.#passing = true;
    await this.#write(entry.seq, null);
    this.#passing = false;
    if (this.#entries[0] !== entry) return true;
    if (send(entry.frame)) {
      this.#entries.shift();
      return true;
    }
    this.#write(entry.seq, entry);
    return false;
  }

  async clear() {
    if (!this.#kept) await this.load();
    const entries = this.#entries;
    this.#entries = [];
    await Promise.all(entries.map(({ seq }) => this.#write(seq, null)));
  }

  #drop() {
    const frame = this.#entries.shift()?.frame;
    if (frame) this.options.onDropped({ to: frame.to, toDevice: frame.toDevice, id: frame.id });
  }

  async #write(seq: number, entry: Entry | null) {
    // A newer frame that joined a full queue while this one was about to leave has its record now.
    const isTaken = seq + OUTBOX_MAX < this.#next;
    if (!this.#kept || isTaken) return;
    // The queue in memory is the truth; a frame that could not be kept only misses a restart.
    await this.options.records.saveSecure(this.#name(seq % OUTBOX_MAX), entry).catch(() => {});
  }

  #name(slot: number) {
    return `relay.outbox.${this.options.userId}.${slot}`;
  }
}
