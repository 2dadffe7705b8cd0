import type { Page } from 'playwright-core';
import { median } from './measure.ts';

/**
 * From a press or a typed letter to the frame in which `isDrawn` first holds, in milliseconds. The page asks it before
 * each frame; it must not hold before the input.
 */
export async function timeToDraw<Argument>(
  page: Page,
  input: () => Promise<unknown>,
  isDrawn: (argument: Argument) => boolean,
  argument: Argument,
): Promise<number> {
  await page.evaluate(() => {
    for (const type of ['click', 'input']) {
      const once = { capture: true, once: true };
      addEventListener(type, () => document.body.setAttribute('data-input-at', String(performance.now())), once);
    }
  });
  const drawn = page.waitForFunction(
    `(${isDrawn})(${JSON.stringify(argument)}) && performance.now() - document.body.getAttribute('data-input-at')`,
  );
  await input();
  return Number(await (await drawn).jsonValue());
}

/** Plays a slower phone. */
export async function slowDown(page: Page, rate: number) {
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate });
}

/** Prints the median and the longest of the times, and whether the median keeps to the limit. */
export function sayTimes(what: string, times: number[], limit: number) {
  const usual = median(times);
  console.log(`${what}: ${usual.toFixed(0)} ms, at most ${Math.max(...times).toFixed(0)} ms`);
  if (usual > limit) console.log(`  It has to draw within ${limit} ms.`);
}
