import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { FrameLocator, Page } from 'playwright-core';
import { until } from '../src/testing/until.ts';
import { assertAccessible, button, heading, openRoute, pressBack, setTestStage } from './harness.ts';

const stage = setTestStage();

async function openGuide(username = 'noor') {
  const { page } = await stage.openPhoneOf(username);
  await openRoute(page, 'UserGuide');
  return page;
}

/** Presses a control of the player, shown or not: it hides by itself after a while. */
const press = (player: FrameLocator, id: string) => player.locator(`#${id}`).dispatchEvent('click');
const pageOf = (page: Page) => page.frameLocator('iframe');
const stateOf = (player: FrameLocator) =>
  player.locator('video').evaluate((video: HTMLVideoElement) => ({
    at: video.currentTime,
    isPaused: video.paused,
    language: /(\w+)\.webm$/.exec(video.src)?.[1],
  }));

test('the tour changes its language in mid-sentence and goes on from the same second', async () => {
  const page = await openGuide();
  await page.getByText('1:00').waitFor();
  await assertAccessible(page);
  // Another language whose film cannot be asked about leaves the length as it is.
  await stage.control('rules', { path: '/guide/tour-video', status: 500, times: 1 });
  await button(page, 'The 3-minute tour · English').click();
  await Promise.all([
    page.waitForResponse('**/guide/tour-video?lang=pt'),
    page.getByRole('radio', { name: /^Português/ }).click(),
  ]);
  await page.getByText('1:00').waitFor();
  await button(page, 'The 3-minute tour').click();
  const player = pageOf(page);
  await until(async () => (await stateOf(player)).at > 0.5);
  await press(player, 'forward');
  await press(player, 'forward');

  const change = async (name: RegExp) => {
    await press(player, 'lang');
    await page.getByRole('radio', { name }).click();
  };
  // The first one is still on its way when the second is chosen, with a token that has run out.
  await stage.control('rules', { path: '/guide/tour/th.webm', delayMs: 1500 });
  await stage.control('expire-tokens', { username: 'noor' });
  await change(/^ไทย/);
  await until(async () => (await stateOf(player)).language === 'th');
  await change(/^Español/);
  await until(async () => (await stateOf(player)).at > 20);
  const spanish = await stateOf(player);
  assert.deepEqual([spanish.language, spanish.isPaused], ['es', false]);
  assert(spanish.at < 30, `went on at ${spanish.at} s`);

  await press(player, 'play');
  const { at } = await stateOf(player);
  await stage.control('rules', { path: '/guide/tour-video', status: 503, times: 1 });
  await change(/^Português/);
  await press(player, 'lang');
  assert.equal(await page.getByRole('radio', { name: /^Español/ }).getAttribute('aria-checked'), 'true');
  await page.getByRole('radio', { name: /^Português/ }).click();
  await until(async () => (await stateOf(player)).language === 'pt' && (await stateOf(player)).at > 0);
  assert.deepEqual(await stateOf(player), { at, isPaused: true, language: 'pt' });

  await press(player, 'play');
  await press(player, 'forward');
  await until(async () => (await stage.countCalls('POST', '/guide/tour-card/dismiss')) === 1);
  await until(async () => !(await stateOf(player)).isPaused);
  await page.evaluate(() =>
    window.phone.push({ event_type: 'messages.new_message', thread_id: 'u-theo' }, { opened: true }),
  );
  await until(async () => (await stateOf(player)).isPaused);
  await pressBack(page);
  await press(player, 'close');
  await button(page, 'The 3-minute tour').waitFor();
  const awake = await page.evaluate(() => window.phone.calls.filter(({ method }) => method === 'setKeepScreenOn'));
  assert.deepEqual(awake.at(-1)?.args, [false]);
});

test('the written guide is a page without any way into the app, and is kept', async () => {
  const page = await openGuide();
  await button(page, 'The full guide · English').click();
  await page.getByRole('radio', { name: /^Português/ }).click();
  await button(page, 'The full guide').click();
  await heading(pageOf(page), 'Como usar a Kestrava').waitFor();
  assert.equal(await page.locator('iframe').getAttribute('sandbox'), 'allow-scripts');
  assert.equal(
    await pageOf(page)
      .locator('body')
      .evaluate(() => 'ReactNativeWebView' in window),
    false,
  );

  await pageOf(page).getByRole('link').nth(4).click();
  await until(() =>
    pageOf(page)
      .locator('#s5')
      .evaluate((chapter) => chapter.getBoundingClientRect().top < 50),
  );

  await stage.control('rules', { path: '/guide/html', drop: true });
  await button(page, 'Back').click();
  await button(page, 'The full guide').click();
  await heading(pageOf(page), 'Como usar a Kestrava').waitFor();
});

test('a member who is not verified is told so; an answer that is no guide is shown as a failure', async () => {
  const page = await openGuide('theo');
  const refusal = { error: { message: 'The guide is for verified members.', code: 'NOT_VERIFIED' } };
  for (const [status, body, text] of [
    [403, refusal, /^Verified members only/],
    [502, '<h1>Bad gateway</h1>', /^The guide could not be loaded/],
  ] as const) {
    await stage.control('rules', { path: '/guide/html', status, body, times: 1 });
    await button(page, 'The full guide').click();
    await page.getByText(text).last().waitFor();
    await button(page, 'Back').click();
  }
});
