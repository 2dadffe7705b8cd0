import { wait } from '#/base/wait';

const LIMIT_MS = 20_000;

/** Waits until this holds, and fails with it where it never does. */
export async function until(holds: () => unknown): Promise<void> {
  const end = Date.now() + LIMIT_MS;
  while (!(await holds())) {
    if (Date.now() > end) throw new Error(`Waited in vain for ${holds}`);
    await wait(5);
  }
}
