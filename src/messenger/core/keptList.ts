import { ignoreFailure } from '#/base/inBackground';
import type { AccountRecords } from './recordStore';

/** A list that outlives the app. Each item has a secure record of its own, named by a number that only grows. */
export class KeptList<Item> {
  private items = new Map<number, Item>();
  private last = 0;
  private writing = new Map<number, Promise<void>>();

  constructor(
    private readonly records: AccountRecords,
    private readonly beginning: string,
  ) {}

  /** What earlier runs left comes first. While the phone keeps its key locked, that stays for another start. */
  async load() {
    try {
      const names = await this.records.secureNames(this.beginning);
      const numbers = names.map((name) => Number(name.slice(this.beginning.length))).sort((a, b) => a - b);
      const before = new Map<number, Item>();
      const stored = await Promise.all(numbers.map((number) => this.records.loadSecure<Item>(this.name(number))));
      for (const [at, item] of stored.entries()) if (item !== null) before.set(numbers[at] ?? 0, item as Item);
      this.items = new Map([...before, ...this.items]);
      // The phone's clock may have been set back since.
      this.last = Math.max(this.last, ...before.keys());
    } catch {
      // Nothing is written over: new items have other numbers.
    }
  }

  get size() {
    return this.items.size;
  }

  get first(): [number, Item] | undefined {
    return this.items.entries().next().value;
  }

  entries(): [number, Item][] {
    return [...this.items];
  }

  get(number: number): Item | undefined {
    return this.items.get(number);
  }

  add(item: Item): number {
    this.last = Math.max(this.last + 1, Date.now());
    this.items.set(this.last, item);
    this.store(this.last);
    return this.last;
  }

  /** Never fails: an item that could not be stored is lost only when the app ends. */
  store(number: number): Promise<void> {
    const item = this.items.get(number);
    if (item === undefined) return Promise.resolve();
    const written = this.records.saveSecure(this.name(number), item).catch(ignoreFailure);
    this.writing.set(number, written);
    return written.finally(() => this.writing.delete(number));
  }

  /** Done when an item that was added is on the phone. */
  async stored(number: number) {
    await this.writing.get(number);
  }

  async delete(number: number) {
    this.items.delete(number);
    await this.records.removeSecure(this.name(number)).catch(ignoreFailure);
  }

  async clear() {
    this.items.clear();
    const names = await this.records.secureNames(this.beginning);
    await Promise.all(names.map((name) => this.records.removeSecure(name)));
  }

  private name(number: number) {
    return this.beginning + number;
  }
}
