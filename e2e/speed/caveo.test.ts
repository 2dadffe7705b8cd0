/*
 * Measures speed in two places: the search for phone numbers in a text, timed directly, and the
 * drawing of long lists, judged by the gaps between animation frames. The lists are filled with
 * generated contacts and reports before they are opened. isSmooth runs a piece of work up to five
 * times and accepts the first smooth run, so that work must be repeatable.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { detectNumbers } from '../../src/caveo/lookup/numbers.ts';
import { button, openRoute, setTestStage } from '../harness.ts';

const stage = setTestStage();

test('a long text is searched for numbers in less than 5 ms', () => {
  const numbers = ['07700 900123', '+44 7700 900456', '020 7946 0111', '+1 202 555 0123', '(0117) 496 0234'];
  const chatter = 'See you at 8, room 14, 150 for the hour and no calls after ten please. ';
  // Changing the last digit to 9 doubles the five numbers to ten different ones. Each follows 980
  // characters of chatter, whose 8, 14 and 150 must not be counted.
  const text = [...numbers, ...numbers.map((number) => number.replace(/\d$/, '9'))]
    .map((number) => chatter.repeat(14).slice(0, 980) + number)
    .join(' ')
    .padEnd(10_000, chatter);
  const times = Array.from({ length: 9 }, () => {
    const start = performance.now();
    assert.equal(detectNumbers(text).length, 10);
    return performance.now() - start;
  });
  // The first call reads the tables; the middle one of the others is not disturbed by a busy machine.
  const middle = times.slice(1).sort((a, b) => a - b)[4] ?? Number.NaN;
  // Of eight sorted times the fifth is used, so a single slow run cannot fail the test.
  assert(middle < 5, `${middle} ms`);
});

test('500 contacts are drawn, and thousands of reports scrolled, without a dropped frame', async () => {
  const { page } = await stage.openPhoneOf('marisol');
  await button(page, /^Caveo/).click();
  await button(page, 'I understand').click();
  await page.evaluate(() => {
    // Index 3 gives a text from 020 7946 0003, index 4 a call from 07700 900004. No number
    // repeats, hence 500 contacts.
    window.phone.history = Array.from({ length: 500 }, (_, index) => ({
      number: index % 3 ? `07700 9${String(index).padStart(5, '0')}` : `020 7946 ${String(index).padStart(4, '0')}`,
      kind: index % 2 ? 'sms' : 'call',
      at: Date.now() - index * 3_600_000,
    }));
  });
  await isSmooth(page, async () => {
    await openRoute(page, 'CaveoTextsCalls');
    await page.getByText(/out of 500 that texted or called you/).waitFor();
    await scroll(page);
    // Going back lets a further try open the list afresh.
    await button(page, 'Back').click();
  });

  const reports = Array.from({ length: 3000 }, (_, index) => ({
    id: `r-${index}`,
    flagType: 'red',
    category: 'violence_assault',
    identifierType: 'phone',
    valueNormalized: String(447700900000 + index),
    photoUrls: [],
    createdAt: '2026-05-05T20:00:00Z',
  }));
  await stage.control('rules', { path: '/caveo/reports/mine', status: 200, body: { reports, hasMore: false } });
  await page.evaluate(() => window.phone.navigate('ViewAllReports', { flagType: 'red' }));
  await button(page, /•••• 0003/).waitFor();
  await isSmooth(page, () => scroll(page));
  await button(page, /•••• 0100/).waitFor();
});

async function scroll(page: Page) {
  // The wheel acts on whatever lies under the pointer.
  await page.mouse.move(200, 500);
  for (let step = 0; step < 40; step += 1) {
    await page.mouse.wheel(0, 250);
    await page.waitForTimeout(10);
  }
}

/** Finds no two drawings further apart than one frame. Whatever else the machine does may spoil a try, but not five. */
async function isSmooth(page: Page, work: () => Promise<void>) {
  const longest: number[] = [];
  while (longest.length < 5) {
    await page.evaluate(() => {
      const watch = {
        frames: [] as number[],
        note(now: number) {
          watch.frames.push(now);
          requestAnimationFrame(watch.note);
        },
      };
      Object.assign(window, { watch });
      requestAnimationFrame(watch.note);
    });
    await work();
    const frames: number[] = await page.evaluate('watch.frames');
    // Frames at 0, 17, 33 and 67 ms have gaps of 17, 16 and 34, so 34 is noted.
    longest.push(Math.max(...frames.slice(1).map((time, index) => time - (frames[index] ?? time))));
    // At 60 frames a second one frame takes about 17 ms and two take 33, so 25 separates them.
    if ((longest.at(-1) ?? 0) < 25) return;
  }
  assert.fail(`frames took up to ${longest.map(Math.round).join(', ')} ms`);
}
