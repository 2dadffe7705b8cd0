import { ignoreFailure } from '#/inBackground';

/** Files come first and removals last: whenever the app ends, every stored row still finds what belongs to it. */
const stages = ['file', 'record', 'removal'] as const;
type Stage = (typeof stages)[number];

interface Write {
  stage: Stage;
  run(): Promise<void>;
}

/**
 * Writes what has changed. Memory is the truth, so changes of one record that come while the last ones are being
 * written share the next writing, and a write that failed is tried again with the next ones.
 */
export class RecordWriter {
  #due = new Map<string, Write>();
  #last: Promise<unknown> = Promise.resolve();
  #next: Promise<void> | null = null;

  /** `run` is called later and writes what holds then. */
  add(name: string, stage: Stage, run: () => Promise<void>) {
    this.#due.set(name, { stage, run });
    this.stored().catch(ignoreFailure);
  }

  /** Done once everything that has changed until now is on the phone; fails when some of it could not be written. */
  stored(): Promise<void> {
    this.#next ??= this.#last.then(() => {
      this.#next = null;
      return this.#write();
    });
    this.#last = this.#next.catch(ignoreFailure);
    return this.#next;
  }

  async #write() {
    const due = this.#due;
    this.#due = new Map();
    const failures: unknown[] = [];
    for (const stage of stages) {
      const writes = [...due].filter(([, write]) => write.stage === stage);
      await Promise.all(
        writes.map(async ([name, write]) => {
          try {
            // What depends on a write that failed waits with it.
            if (failures.length > 0 && stage !== 'file') throw failures[0];
            await write.run();
          } catch (error) {
            failures.push(error);
            if (!this.#due.has(name)) this.#due.set(name, write);
          }
        }),
      );
    }
    if (failures.length > 0) throw failures[0];
  }
}
