import { setStage, signIn } from '../e2e/harness.ts';
import { sayTimes, timeToDraw } from './drawing.ts';

const ROUNDS = 5;
const LONGEST_MS = 100;

/** From a press of a tab to the drawing of its page. */
export async function benchTabs() {
  const stage = await setStage();
  const { page } = await stage.openPhone();
  await signIn(page, 'marisol');

  const times: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    for (const name of ['Shout', 'Account', 'Dar Ozor', 'Apps']) {
      // The tab is marked together with its page.
      const isMarked = (text: string) =>
        document.querySelector('[role=tab][aria-selected=true]')?.textContent?.includes(text) === true;
      times.push(await timeToDraw(page, () => page.getByRole('tab', { name }).click(), isMarked, name));
    }
  }
  await stage.close();
  sayTimes('Switch of tabs', times, LONGEST_MS);
}
