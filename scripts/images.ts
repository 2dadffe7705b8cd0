import { readFile, writeFile } from 'node:fs/promises';
import { delimiter, join } from 'node:path';
import { existsSync } from 'node:fs';
import { chromium } from 'playwright-core';

const root = join(__dirname, '..');

/** Picture, the drawing in `brand/` it is made from, width and height in pixels. */
const pictures: [picture: string, drawing: string, width: number, height?: number][] = [
  ['kestrava-lockup-transparent.png', 'lockup.svg', 720],
  ['kestrava-icon-512.png', 'kestrava-icon.svg', 512],
  ['favicon.png', 'kestrava-icon.svg', 96],
  ['adaptive-icon-foreground.png', 'adaptive-icon.svg', 432],
  ['splash-icon.png', 'splash-icon.svg', 600],
  ['notification-icon.png', 'notification-icon.svg', 96],
  ['logo.png', 'caveo-icon.svg', 512],
  ['escorts-icon-512.png', 'escorts-icon.svg', 512],
  ['arrangements-icon-512.png', 'arrangements-icon.svg', 512],
  ['creator-icon-512.png', 'creator-icon.svg', 512],
  ['ovelo-icon-512.png', 'ovelo-icon.svg', 512],
  ['vendry-icon-1024.png', 'vendry-icon.svg', 1024],
  ['metrova-icon-512.png', 'metrova-icon.svg', 512],
  ['metrova-icon-512-dark.png', 'metrova-icon-dark.svg', 512],
  ['avatar-king.png', 'avatar-king.svg', 288],
  ['avatar-queen.png', 'avatar-queen.svg', 288],
  ['aurora-app-still.png', 'aurora-app.svg', 540, 1170],
  ['aurora-calm-still.png', 'aurora-calm.svg', 540, 1170],
  ['aurora-warn-still.png', 'aurora-warn.svg', 540, 1170],
  ['aurora-danger-still.png', 'aurora-danger.svg', 540, 1170],
  ['playrooms/playroom-bdsm.jpg', 'playroom-bdsm.svg', 1080, 480],
  ['playrooms/playroom-play.jpg', 'playroom-play.svg', 1080, 480],
  ['playrooms/playroom-fant.jpg', 'playroom-fant.svg', 1080, 480],
  ['playrooms/playroom-cont.jpg', 'playroom-cont.svg', 1080, 480],
  ['playrooms/playroom-photo.jpg', 'playroom-photo.svg', 1080, 480],
];

function findChromium(): string {
  for (const folder of (process.env.PATH ?? '').split(delimiter))
    for (const name of ['chromium', 'chromium-browser', 'google-chrome'])
      if (existsSync(join(folder, name))) return join(folder, name);
  throw new Error('Chromium is not on the PATH.');
}

async function main() {
  const browser = await chromium.launch({ executablePath: findChromium() });
  try {
    const page = await browser.newPage();
    for (const [picture, drawing, width, height = width] of pictures) {
      const svg = await readFile(join(root, 'brand', drawing), 'base64');
      await page.setViewportSize({ width, height });
      await page.setContent(
        `<style>body{margin:0}img{display:block;width:100vw;height:100vh}</style><img src="data:image/svg+xml;base64,${svg}">`,
      );
      const bitmap = picture.endsWith('.jpg')
        ? await page.screenshot({ type: 'jpeg', quality: 82 })
        : await page.screenshot({ omitBackground: true });
      await writeFile(join(root, 'src/assets/images', picture), bitmap);
      console.log(`${picture}  ${width}x${height}  ${Math.ceil(bitmap.length / 1024)} KB`);
    }
  } finally {
    await browser.close();
  }
}

main();
