import assert from 'node:assert/strict';
import { test } from 'node:test';
import { startDemo } from '../demo/server.ts';
import { button, heading, setTestStage, tab } from './harness.ts';

const stage = setTestStage();

test('whoever opens the page with the two phones and holds the bar sees the alarm arrive', async (context) => {
  const demo = await startDemo({ pageUrl: stage.pageUrl, standInUrl: stage.standIn.url });
  context.after(demo.close);
  const { page } = await stage.openPhone({
    url: demo.url,
    width: 1280,
    height: 720,
    context: { isMobile: false, hasTouch: false },
  });
  const frame = (index: number) => page.locator('iframe').nth(index).contentFrame();
  const [marisol, noor] = [frame(0), frame(1)];
  await tab(noor, 'Apps').waitFor();
  // Each can write to the other without having opened Messages.
  while ((await stage.countCalls('POST', '/messenger/messages/devices/keys')) < 2) await page.waitForTimeout(50);

  await tab(marisol, 'Shout').hover();
  await page.mouse.down();
  await heading(marisol, 'Alert sent').waitFor();
  await page.mouse.up();
  await heading(noor, 'Marisol').waitFor();

  // The phone's own back button, and another phone in its place. What has opened by itself takes no touch for a second.
  await page.waitForTimeout(1500);
  await button(page, 'Back').last().click();
  await tab(noor, 'Apps').waitFor();
  await page.getByLabel('Whose phone this is').last().selectOption('A new phone');
  await heading(noor, 'Choose your language').waitFor();

  await button(page, '30 minutes later').click();
  while (!stage.standIn.world.clock.offsetMs) await page.waitForTimeout(50);
  assert.equal(stage.standIn.world.clock.offsetMs, 30 * 60_000);
});
