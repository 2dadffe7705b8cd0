/*
 * Times how soon the handbook answers an input: a typed letter, the constellation, the next
 * section. serveLongHandbook first makes the back end serve one long document, built by repeating
 * the existing sections. Each input then goes through timeToDraw, which needs a condition that
 * does not hold beforehand, and sayTimes prints the results and says when they miss the limit.
 */
import { type Stage, setStage, signIn } from '../e2e/harness.ts';
import { DOCUMENTS } from '../standin/handbook/index.ts';
import { sayTimes, slowDown, timeToDraw } from './drawing.ts';

const SECTIONS = 200;
const ROUNDS = 5;

/**
 * timeToDraw sends these three conditions to the page as source text, so they may use only their
 * argument and what the page itself has.
 */
const hasHeading = (text: string) =>
  [...document.querySelectorAll('h2')].some((heading) => heading.textContent === text);
const hasFound = (text: string) =>
  [...document.querySelectorAll('button div, [role=button] span')].some(({ textContent }) => textContent === text);
const hasSky = () => document.querySelector('svg textPath, svg text') !== null;

/** The handbook's texts, as often as it takes, in one document. */
async function serveLongHandbook(stage: Stage) {
  const own = DOCUMENTS.flatMap(({ sections }) => sections);
  // Goes round the existing sections, so the long document begins with those of the first one; the
  // steps at the end count on that.
  const sections = Array.from({ length: SECTIONS }, (_, index) => own[index % own.length]);
  const document = { ...DOCUMENTS[0], id: 'long', title: 'Long', sections };
  await stage.control('rules', { path: '/the-code', body: { documents: [document] } });
  await stage.control('rules', { path: '/the-code/long', body: { document } });
}

/** From an input to its drawing: a letter of a search, the next section, the constellation. */
export async function benchHandbook() {
  const stage = await setStage();
  const { page } = await stage.openPhone();
  await signIn(page, 'marisol');
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });

  await serveLongHandbook(stage);
  await page.getByRole('tab', { name: 'Dar Ozor' }).click();
  await button('Search').click();
  const field = page.getByPlaceholder(/^Search all/);
  await page.getByText(/^A document is searchable .* All documents opened/).waitFor();
  const letters: number[] = [];
  for (const word of ['door', 'phone', 'money', 'people', 'night']) {
    await field.fill(word.slice(0, 2));
    // The first two letters are filled in untimed: of door, only "doo" and "door" are measured.
    for (let end = 3; end <= word.length; end += 1) {
      const query = word.slice(0, end);
      letters.push(await timeToDraw(page, () => field.press(word[end - 1] ?? ''), hasFound, query));
    }
  }
  sayTimes(`A letter in the search over ${SECTIONS} sections`, letters, 50);

  await button('Back').click();
  await slowDown(page, 6);
  const skies: number[] = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    skies.push(await timeToDraw(page, () => button('Constellation').click(), hasSky, null));
    // Closes it again, so that the next round starts without a sky.
    await button('Constellation').click();
  }
  sayTimes('The constellation, processor slowed 6 times', skies, 150);

  await button(/^Long/).click();
  await button('Start reading').click();
  const steps: number[] = [];
  // The first section is left out, as reading starts there.
  for (const { heading } of DOCUMENTS[0]?.sections.slice(1) ?? []) {
    steps.push(await timeToDraw(page, () => button('Next ›').click(), hasHeading, heading));
  }
  sayTimes('The next section, processor slowed 6 times', steps, 100);
  await stage.close();
}
