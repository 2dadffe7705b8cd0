import type { AccountRecords } from '../../recordStore';

/** A secure record whose owner keeps its value in memory and is the only one to write it. */
export class OwnRecord<Value> {
  private isCleared = false;

  constructor(
    private readonly records: AccountRecords,
    readonly name: string,
    private readonly empty: Value | null,
  ) {}

  /** Null when nothing is stored. */
  async load(): Promise<Value | null> {
    return this.isCleared ? null : this.records.loadSecure<Value>(this.name);
  }

  async save(value: Value) {
    await this.records.saveSecure(this.name, value);
    this.isCleared = false;
  }

  /** After this the record loads as empty, even if the phone failed to clear it. */
  async clear() {
    this.isCleared = true;
    await this.records.saveSecure(this.name, this.empty);
  }
}

/** Calls that come while the record is being written share the next writing, which then holds all their changes. */
export function sharedWrite(write: () => Promise<void>): () => Promise<void> {
  let last: Promise<unknown> = Promise.resolve();
  let next: Promise<void> | null = null;
  return () => {
    next ??= last.then(() => {
      next = null;
      return write();
    });
    // The caller gets the failure; the next write only waits for this one.
    last = next.catch(() => {});
    return next;
  };
}
