/*
 * Measures how smoothly two long lists scroll beside short ones of the same kind, in a browser
 * whose processor is slowed. For each list and length, benchBoards puts made-up rows in place of
 * the server's answer, signs in on a fresh phone, goes to the screen and waits for the first row.
 * It then hands the page to timeScrolling, which scrolls several rounds, keeps the quickest and
 * puts it into words. timeScrolling finds the list by its size alone, so it serves other screens
 * as well.
 */
import type { Page } from 'playwright-core';
import { setStage, signIn } from '../e2e/harness.ts';
import { REACTIONS } from '../standin/boards/stories.ts';
import { median } from './measure.ts';

const SLOWDOWN = 6;
const ROUNDS = 3;
/** A frame that takes longer is visible as a stutter. */
const JERK_MS = 50;

const many = <Item>(count: number, make: (index: number) => Item) => Array.from({ length: count }, (_, i) => make(i));
/**
 * One to seven sentences by turns, so that rows differ in length: index 6 gives seven, index 7 one
 * again.
 */
const words = (index: number) => 'It was late, it rained, and then the lift stopped. '.repeat(1 + (index % 7)).trim();

const stories = (count: number) => ({
  items: many(count, (index) => ({
    id: `story-${index}`,
    username: `quiet-heron-${index}`,
    body: `${index}. ${words(index)}`,
    created_at: new Date(Date.now() - index * 60_000).toISOString(),
    reaction_counts: Object.fromEntries(REACTIONS.map(({ key }) => [key, index % 9])),
    my_reaction: null,
  })),
  next_cursor: null,
});
const shouts = (count: number) => ({
  shouts: many(count, (index) => ({
    id: `shout-${index}`,
    type: 'ask',
    headline: `${index}. Who knows a good dentist?`,
    body: words(index),
    expiresAt: Date.now() + index * 3_600_000,
    isOwn: false,
    poster: { name: `Member ${index}`, verified: true, area: 'Leeds' },
  })),
});

/** Scrolls the list that is in front by 40 points a frame, back and forth where it ends, and times each frame. */
const scroll = (page: Page) =>
  page.evaluate(async () => {
    // Of several matches the last in document order is taken. A div whose content overflows by 200
    // pixels or less does not count.
    const findList = () =>
      [...document.querySelectorAll('div')].findLast(
        (element) => element.scrollHeight > element.clientHeight + 200 && element.checkVisibility(),
      );
    // A long list draws its first rows before the others.
    for (let count = 0; count < 300 && !findList(); count += 1) await new Promise(requestAnimationFrame);
    const list = findList();
    if (!list) throw new Error('Nothing to scroll');
    const frames: number[] = [];
    let step = 40;
    let last = await new Promise(requestAnimationFrame);
    for (let count = 0; count < 150; count += 1) {
      // The browser keeps scrollTop within the list, so a value that did not change means that the
      // end was reached. The next frame then goes the other way.
      const before = list.scrollTop;
      list.scrollTop += step;
      if (list.scrollTop === before) step = -step;
      const now = await new Promise(requestAnimationFrame);
      frames.push(now - last);
      last = now;
    }
    // Sorted for the caller, who reads the longest frame from the end.
    return frames.sort((a, b) => a - b);
  });

/** How smoothly the list in front scrolls on a slow phone: the best of several rounds. */
export async function timeScrolling(page: Page): Promise<string> {
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  let best: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    const frames = await scroll(page);
    // Each round has 150 frames, so the smaller sum is the smoother round.
    if (!best.length || sum(frames) < sum(best)) best = frames;
  }
  const middle = median(best);
  const jerks = best.filter((ms) => ms > JERK_MS).length;
  return `a frame takes ${middle.toFixed(0)} ms, at most ${best.at(-1)?.toFixed(0)} ms; ${jerks} of ${best.length} longer than ${JERK_MS} ms`;
}

/** Long lists beside short ones, on a slow phone. */
export async function benchBoards() {
  const stage = await setStage();
  console.log(`\nScrolling, processor slowed ${SLOWDOWN} times`);
  for (const [what, route, path, body, sizes] of [
    ['stories', 'Ovelo', '/ovelo/v1/feed', stories, [10, 2000]],
    ['shouts', 'Shout', '/shout/board', shouts, [10, 500]],
  ] as const) {
    for (const size of sizes) {
      await stage.control('reset');
      await stage.control('rules', { path, status: 200, body: body(size) });
      const { page, context } = await stage.openPhone();
      await signIn(page, 'marisol');
      await page.getByRole('tab', { name: 'Apps' }).waitFor();
      await page.evaluate((name) => window.phone.navigate(name), route);
      const welcome = page.getByRole('button', { name: 'I understand' });
      if (route === 'Ovelo') await welcome.click();
      // Each made-up row starts with its index, so this waits for the first one.
      await page.getByText(/^0\. /).waitFor();
      console.log(`  ${String(size).padStart(5)} ${what}: ${await timeScrolling(page)}`);
      await context.close();
    }
  }
  await stage.close();
}

/**
 * Declared below its use, which works because timeScrolling runs only after the module has loaded.
 */
const sum = (values: number[]) => values.reduce((all, value) => all + value, 0);
