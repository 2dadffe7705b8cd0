/** The random delay keeps the server from learning when a person was saved. */
export const DEFAULT_UPLOAD_WINDOW = { minDelayMs: 45_000, maxDelayMs: 180_000 };

/** Runs `run` once, after a random delay. */
export class UploadScheduler {
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly run: () => void,
    private readonly window = DEFAULT_UPLOAD_WINDOW,
    private readonly rand: () => number = Math.random,
  ) {}

  get pending(): boolean {
    return this.timer !== undefined;
  }

  /** Does nothing while a run is pending: several changes lead to one run, timed from the first. */
  schedule(): void {
    if (this.pending) return;
    const { minDelayMs, maxDelayMs } = this.window;
    const delay = minDelayMs + Math.floor(this.rand() * Math.max(0, maxDelayMs - minDelayMs));
    this.timer = setTimeout(() => {
      this.timer = undefined;
      this.run();
    }, delay);
  }

  cancel(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
  }
}
