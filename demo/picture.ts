import { heading, setStage, tab } from '../e2e/harness.ts';
import { startDemo } from './server.ts';

// Takes the picture at the head of the README anew, from the page in dist/.

const stage = await setStage();
const demo = await startDemo({ pageUrl: stage.pageUrl, standInUrl: stage.standIn.url });
const { page } = await stage.openPhone({
  url: demo.url,
  width: 960,
  height: 800,
  context: { deviceScaleFactor: 1.5, isMobile: false, hasTouch: false },
});
const [left, right] = [0, 1].map((index) => page.locator('iframe').nth(index).contentFrame());
if (left && right) {
  await tab(right, 'Apps').waitFor();
  await tab(left, 'Shout').hover();
  await page.mouse.down();
  await heading(right, 'Marisol').waitFor();
  await page.mouse.up();
  await page.mouse.move(0, 0);
  // The pages have moved in, and the circle's answers are there.
  await page.waitForTimeout(2000);
  await page.screenshot({ path: 'demo/picture.png' });
}
demo.close();
await stage.close();
