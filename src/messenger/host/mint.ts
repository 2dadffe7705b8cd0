import { wait } from '#/base/wait';

export const MINT_ATTEMPTS = 3;
export const MINT_BACKOFF_MS = [1000, 3000];

/** The main back end gave no token for the messenger. */
export class MintFailed extends Error {
  override name = 'MintFailed';

  constructor(
    readonly attempts: number,
    readonly last?: unknown,
  ) {
    super(`Messages hand-off mint failed after ${attempts} attempts`);
  }
}

/** Tries three times with growing pauses, and stops as soon as the result is no longer wanted. */
export async function mintWithRetry<Result>(
  mint: () => Promise<Result>,
  isWanted: () => boolean = () => true,
  pause: (ms: number) => Promise<void> = wait,
): Promise<Result> {
  let last: unknown;
  for (let tries = 0; tries < MINT_ATTEMPTS; tries += 1) {
    if (tries > 0) await pause(MINT_BACKOFF_MS[tries - 1] ?? MINT_BACKOFF_MS.at(-1) ?? 0);
    if (!isWanted()) throw new MintFailed(tries, last);
    try {
      return await mint();
    } catch (error) {
      last = error;
    }
  }
  throw new MintFailed(MINT_ATTEMPTS, last);
}
