/** Wide, so that the time of an upload does not tell when somebody was saved. */
export const DEFAULT_UPLOAD_WINDOW = { minDelayMs: 45_000, maxDelayMs: 180_000 };

/** Runs something once, a while after it was first asked for. */
export class UploadScheduler {
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly run: () => void,
    private readonly window = DEFAULT_UPLOAD_WINDOW,
    private readonly rand: () => number = Math.random,
  ) {}

  get pending(): boolean {
    return this.#timer !== undefined;
  }

  /** A burst of changes leads to one run, timed from the first of them. */
  schedule(): void {
    if (this.pending) return;
    const { minDelayMs, maxDelayMs } = this.window;
    const delay = minDelayMs + Math.floor(this.rand() * Math.max(0, maxDelayMs - minDelayMs));
    this.#timer = setTimeout(() => {
      this.#timer = undefined;
      this.run();
    }, delay);
  }

  cancel(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
  }
}
