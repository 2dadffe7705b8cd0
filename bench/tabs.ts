import { setStage, signIn } from '../e2e/harness.ts';

const ROUNDS = 5;
const LONGEST_MS = 100;

/** From a press of a tab to the drawing of its page. */
export async function benchTabs() {
  const stage = await setStage();
  const { page } = await stage.openPhone();
  await signIn(page, 'marisol');
  await page.evaluate(() =>
    addEventListener('click', () => document.body.setAttribute('data-pressed', String(performance.now())), true),
  );

  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    for (const name of ['Shout', 'Account', 'Dar Ozor', 'Apps']) {
      const tab = page.getByRole('tab', { name });
      // Asked before each drawing: the tab is marked together with its page.
      const drawn = page.waitForFunction(
        (element) =>
          element?.getAttribute('aria-selected') === 'true' &&
          performance.now() - Number(document.body.getAttribute('data-pressed')),
        await tab.elementHandle(),
      );
      await tab.click();
      times.push(Number(await (await drawn).jsonValue()));
    }
  }
  await stage.close();

  times.sort((a, b) => a - b);
  const middle = times[Math.floor(times.length / 2)] ?? Number.NaN;
  console.log(`Switch of tabs: ${middle.toFixed(0)} ms, at most ${times.at(-1)?.toFixed(0)} ms`);
  if (middle > LONGEST_MS) console.log(`  It has to draw within ${LONGEST_MS} ms.`);
}
