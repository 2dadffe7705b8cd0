import { ignoreFailure } from '#/base/inBackground';

/** Files come first and removals last: whenever the app ends, every stored row still finds what belongs to it. */
const STAGES = ['file', 'record', 'removal'] as const;
type Stage = (typeof STAGES)[number];

interface Write {
  stage: Stage;
  run(): Promise<void>;
  hasFailed?: boolean;
}

/**
 * Writes what has changed. Memory is the truth, so changes of one record that come while the last ones are being
 * written share the next writing, and a write that failed is tried again with the next ones.
 */
export class RecordWriter {
  private due = new Map<string, Write>();
  private last: Promise<unknown> = Promise.resolve();
  private next: Promise<void> | null = null;

  /** `run` is called later and writes what holds then. */
  add(name: string, stage: Stage, run: () => Promise<void>) {
    this.due.set(name, { stage, run });
    this.stored().catch(ignoreFailure);
  }

  /** Done once everything that has changed until now is on the phone; fails when some of it could not be written. */
  stored(): Promise<void> {
    this.next ??= this.last.then(() => {
      this.next = null;
      return this.write();
    });
    this.last = this.next.catch(ignoreFailure);
    return this.next;
  }

  private async write() {
    const due = this.due;
    this.due = new Map();
    const failures: unknown[] = [];
    let isHeld = false;
    for (const stage of STAGES) {
      const writes = [...due].filter(([, write]) => write.stage === stage);
      const results = await Promise.all(
        writes.map(async ([name, write]) => {
          try {
            if (isHeld) throw failures[0];
            await write.run();
            return true;
          } catch (error) {
            failures.push(error);
            if (!this.due.has(name)) this.due.set(name, { ...write, hasFailed: true });
            // Records wait for a file once, and not for ever: a full phone may have no room for a photo, but for texts.
            return stage === 'file' && write.hasFailed === true;
          }
        }),
      );
      isHeld = results.includes(false);
    }
    if (failures.length > 0) throw failures[0];
  }
}
