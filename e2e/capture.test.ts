import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { Page } from 'playwright-core';
import { assertAccessible, button, heading, pressBack, setTestStage } from './harness.ts';

const stage = setTestStage();

declare global {
  interface Window {
    captured?: { uri: string; type: string; challenge?: string[] };
  }
}

/** Opens a camera screen as a form would, and keeps what it hands back. */
async function openCamera(route: 'DocumentCapture' | 'LivenessCapture', launch?: { camera: 'scripted' }) {
  const { page } = await stage.openPhone({ launch });
  await button(page, 'Create account').waitFor();
  await page.evaluate((name) => {
    const params = {
      onCaptured(file: Window['captured']) {
        window.captured = file;
      },
    };
    window.phone.navigate(name, params);
  }, route);
  return page;
}

const captured = async (page: Page) => {
  await page.waitForFunction(() => window.captured);
  return page.evaluate(() => window.captured as NonNullable<Window['captured']>);
};

/** What the camera's pictures were called that no longer exist. */
const deleted = (page: Page) =>
  page.evaluate(() => window.phone.calls.filter(({ module }) => module === 'Files').map(({ args }) => args[0]));

test('the passport is photographed once it lies still, cut to the frame, and no other picture stays', async () => {
  const page = await openCamera('DocumentCapture', { camera: 'scripted' });
  // A blue page that fills the frame exactly, on a red table.
  await page.evaluate(() => {
    window.phone.camera.document.glare = 0.5;
    window.phone.camera.scene = (paper) => {
      const { width, height } = paper.canvas;
      const [across, down] = [(330 / 390) * width, (232 / 390) * width];
      paper.fillStyle = 'red';
      paper.fillRect(0, 0, width, height);
      paper.fillStyle = 'blue';
      paper.fillRect((width - across) / 2, (height - down) / 2, across, down);
    };
  });
  await page.getByText('Tilt it a little to get rid of the glare').waitFor();
  await assertAccessible(page);
  await page.evaluate(() => {
    window.phone.camera.document.glare = 0;
  });
  await heading(page, 'Check your photo').waitFor();
  await assertAccessible(page);
  await button(page, 'Use this photo').click();

  const { uri, type } = await captured(page);
  assert.equal(type, 'image/jpeg');
  const photo = await page.evaluate(async (address) => {
    const picture = await createImageBitmap(await (await fetch(address)).blob());
    const { width, height } = picture;
    const paper = new OffscreenCanvas(width, height).getContext('2d', {
      willReadFrequently: true,
    }) as OffscreenCanvasRenderingContext2D;
    paper.drawImage(picture, 0, 0);
    const isBlue = [0.02, 0.06, 0.5, 0.94, 0.98].map((part) => {
      const [red = 0, , blue = 0] = paper.getImageData(part * width, part * height, 1, 1).data;
      return blue > red;
    });
    return { width, ratio: width / height, isBlue };
  }, uri);
  assert.deepEqual(photo.isBlue, [false, true, true, true, false], 'the page and a narrow margin');
  assert.ok(Math.abs(photo.ratio - 330 / 232) < 0.01 && photo.width <= 1600, JSON.stringify(photo));

  const read = await page.evaluate(() =>
    window.phone.calls.filter(({ method }) => /analyseDocument|compressPhoto/.test(method)).map(({ args }) => args[0]),
  );
  assert.deepEqual(await deleted(page), read);
});

test('a face check that a phone call interrupts starts over, and its first video does not stay', async () => {
  const page = await openCamera('LivenessCapture', { camera: 'scripted' });
  await button(page, 'Start').click();
  await page.getByLabel('Turn 1 of 3').waitFor();
  await assertAccessible(page);
  await page.evaluate(() => window.phone.camera.endRecording());
  await page.getByText("Let's try that again").waitFor();
  await assertAccessible(page);
  assert.equal(await page.evaluate(() => window.captured), undefined);

  await button(page, 'Start').click();
  // A head that looks everywhere in turn makes any three turns.
  await page.evaluate(() => {
    const ways = [{ yaw: -40 }, { yaw: 40 }, { pitch: 40 }, { pitch: -40 }];
    let look = 0;
    setInterval(() => {
      const way = ways[look++ % ways.length];
      window.phone.camera.faces = [{ left: 0.25, top: 0.2, right: 0.75, bottom: 0.8, yaw: 0, pitch: 0, ...way }];
    }, 300);
  });
  const { uri, type, challenge } = await captured(page);
  assert.equal(type, 'video/mp4');
  assert.equal(new Set(challenge).size, 3);
  assert.ok((await deleted(page)).length > 0 && !(await deleted(page)).includes(uri));
});

test("with the computer's own camera people press the shutter, and may leave without a photo", async () => {
  const page = await openCamera('DocumentCapture');
  const takePhoto = async () => {
    await page.waitForFunction(() => (document.querySelector('video')?.currentTime ?? 0) > 0);
    await button(page, 'Take photo').click();
  };
  await takePhoto();
  await button(page, 'Retake').click();
  await takePhoto();
  await heading(page, 'Check your photo').waitFor();
  await pressBack(page);
  await button(page, 'Create account').waitFor();
  assert.equal(await page.evaluate(() => window.captured), undefined);
  assert.equal((await deleted(page)).length, 4, 'two photos, whole and cut');
});
