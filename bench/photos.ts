import { readFile } from 'node:fs/promises';
import { setStage } from '../e2e/harness.ts';
import { median } from './measure.ts';

const PHOTOS = 10;
const SLOWDOWN = 6;
const JERK_MS = 50;

/** A photo is held and moved over all ten places and back, on a slow phone. */
export async function benchPhotos() {
  const stage = await setStage();
  const picture = await readFile('src/assets/images/avatar-queen.png', 'base64');
  const media = Array.from({ length: PHOTOS }, (_, position) => ({
    id: `photo-${position}`,
    kind: 'photo',
    state: 'approved',
    position,
    url: `data:image/png;base64,${picture}`,
  }));
  await stage.control('rules', { method: 'GET', path: '/escorts/v1/provider/media', status: 200, body: { media } });
  const { page, context } = await stage.openPhone({ signedInAs: { username: 'marisol' } });
  await page.getByRole('tab', { name: 'Apps' }).waitFor();
  await page.evaluate(() => window.phone.navigate('EscortsMedia'));
  const middleOf = async (place: number) => {
    const box = await page.getByRole('slider', { name: String(place), exact: true }).boundingBox();
    if (!box) throw new Error(`No photo at place ${place}`);
    return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  };
  await page.getByRole('slider', { name: String(PHOTOS), exact: true }).waitFor();
  const [from, to] = [await middleOf(1), await middleOf(PHOTOS)];

  const devtools = await context.newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: { x: number; y: number }[]) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', [from]);
  await page.waitForTimeout(600);
  const timing = page.evaluate(async () => {
    const frames: number[] = [];
    let last = await new Promise(requestAnimationFrame);
    while (frames.length < 120) {
      const now = await new Promise(requestAnimationFrame);
      frames.push(now - last);
      last = now;
    }
    return frames;
  });
  for (let step = 0; step <= 120; step += 1) {
    const part = 1 - Math.abs(1 - step / 60);
    await touch('touchMove', [{ x: from.x + (to.x - from.x) * part, y: from.y + (to.y - from.y) * part }]);
  }
  const frames = await timing;
  await touch('touchEnd', []);
  const jerks = frames.filter((ms) => ms > JERK_MS).length;
  console.log(
    `\nDragging one of ${PHOTOS} photos, processor slowed ${SLOWDOWN} times: a frame takes ${median(frames).toFixed(0)} ms, at most ${Math.max(...frames).toFixed(0)} ms; ${jerks} of ${frames.length} longer than ${JERK_MS} ms`,
  );
  await stage.close();
}
