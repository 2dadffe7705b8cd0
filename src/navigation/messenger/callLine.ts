import { createStore } from '#/base/store';

/** A call that runs, as every page shows it while the call's own page is out of sight. */
export interface CallLine {
  status(now: number): string;
  endLabel: string;
  end(): void;
}

export const callLine = createStore<CallLine | null>(null);
