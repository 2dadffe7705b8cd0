import type { Fields } from '../../core/fields';
import type { AccountRecords } from '../../core/recordStore';
import type { RecordWriter } from './recordWriter';
import { type Changes, noteRead } from './watch';

export interface Backing {
  records: AccountRecords;
  writer: RecordWriter;
  changes: Changes;
}

/** Values by id in one secure record, which is written whole after each change. A value is replaced, never changed. */
export class Collection<Value> {
  private values = new Map<string, Value>();
  private version = 0;

  constructor(
    private readonly name: string,
    private readonly backing: Backing,
  ) {}

  async load() {
    const stored = await this.backing.records.loadSecure<Record<string, Value>>(this.name);
    if (typeof stored !== 'object' || stored === null) return;
    this.values = new Map(Object.entries(stored).filter(([, value]) => value !== null));
  }

  get(id: string): Value | undefined {
    const read = this.values.get(id);
    noteRead(() => this.values.get(id) === read);
    return read;
  }

  has = (id: string) => this.get(id) !== undefined;

  /** In the order in which the ids were first set. */
  entries(): [id: string, value: Value][] {
    const read = this.version;
    noteRead(() => this.version === read);
    return [...this.values];
  }

  ids = () => this.entries().map(([id]) => id);

  set(id: string, value: Value) {
    if (id === '' || isSame(this.values.get(id), value)) return;
    this.values.set(id, value);
    this.changed();
  }

  delete(id: string) {
    if (this.values.delete(id)) this.changed();
  }

  clear() {
    if (this.values.size === 0) return;
    this.values.clear();
    this.changed();
  }

  private changed() {
    const { records, writer, changes } = this.backing;
    this.version += 1;
    writer.add(this.name, 'record', () => records.saveSecure(this.name, Object.fromEntries(this.values)));
    changes.tell();
  }
}

function isSame(held: unknown, value: unknown): boolean {
  if (typeof held !== 'object' || typeof value !== 'object' || !held || !value) return held === value;
  const [before, after] = [Object.entries(held), Object.entries(value)];
  return before.length === after.length && after.every(([name, field]) => (held as Fields)[name] === field);
}
