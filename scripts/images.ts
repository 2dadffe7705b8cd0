/** Exports the drawings in `brand/` as the bitmaps the app ships. Run it after changing one of them. */
import { readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { findChromium } from '../e2e/chromium.ts';

interface Picture {
  /** Under `src/assets/images/`. */
  file: string;
  /** Under `brand/`, without its ending. */
  drawing: string;
  /** In pixels. */
  width: number;
  height?: number;
  /** Clear space on each side, in pixels. */
  margin?: number;
}

const pictures: Picture[] = [
  { file: 'kestrava-lockup-transparent.png', drawing: 'lockup', width: 720 },

  { file: 'kestrava-icon-512.png', drawing: 'kestrava-icon', width: 512 },
  { file: 'logo.png', drawing: 'caveo-icon', width: 512 },
  { file: 'escorts-icon-512.png', drawing: 'escorts-icon', width: 512 },
  { file: 'arrangements-icon-512.png', drawing: 'arrangements-icon', width: 512 },
  { file: 'creator-icon-512.png', drawing: 'creator-icon', width: 512 },
  { file: 'ovelo-icon-512.png', drawing: 'ovelo-icon', width: 512 },
  { file: 'vendry-icon-1024.png', drawing: 'vendry-icon', width: 1024 },
  { file: 'metrova-icon-512.png', drawing: 'metrova-icon', width: 512 },
  { file: 'metrova-icon-512-dark.png', drawing: 'metrova-icon-dark', width: 512 },

  // Android cuts the launcher's icon to its own shape: only the middle two thirds are sure to be seen.
  { file: 'adaptive-icon-foreground.png', drawing: 'mark', width: 432, margin: 112 },
  { file: 'splash-icon.png', drawing: 'mark', width: 480, margin: 8 },
  { file: 'notification-icon.png', drawing: 'mark', width: 96, margin: 6 },
  { file: 'favicon.png', drawing: 'kestrava-icon', width: 96 },

  { file: 'avatar-king.png', drawing: 'avatar-king', width: 288 },
  { file: 'avatar-queen.png', drawing: 'avatar-queen', width: 288 },

  // Soft gradients have no sharp edges: small and stretched they look the same, and the files are far smaller.
  { file: 'aurora-app-still.png', drawing: 'aurora-app', width: 432, height: 936 },
  { file: 'aurora-calm-still.png', drawing: 'aurora-calm', width: 432, height: 936 },
  { file: 'aurora-warn-still.png', drawing: 'aurora-warn', width: 432, height: 936 },
  { file: 'aurora-danger-still.png', drawing: 'aurora-danger', width: 432, height: 936 },

  { file: 'playrooms/playroom-bdsm.jpg', drawing: 'playroom-bdsm', width: 1080, height: 480 },
  { file: 'playrooms/playroom-play.jpg', drawing: 'playroom-play', width: 1080, height: 480 },
  { file: 'playrooms/playroom-fant.jpg', drawing: 'playroom-fant', width: 1080, height: 480 },
  { file: 'playrooms/playroom-cont.jpg', drawing: 'playroom-cont', width: 1080, height: 480 },
  { file: 'playrooms/playroom-photo.jpg', drawing: 'playroom-photo', width: 1080, height: 480 },
];

async function exportPictures() {
  const root = join(__dirname, '..');
  const browser = await chromium.launch({ executablePath: findChromium() });
  try {
    const page = await browser.newPage();
    for (const { file, drawing, width, height = width, margin = 0 } of pictures) {
      const svg = await readFile(join(root, 'brand', `${drawing}.svg`), 'utf8');
      await page.setViewportSize({ width, height });
      await page.setContent(
        `<style>body { margin: 0 } svg { display: block; box-sizing: border-box; width: 100vw; height: 100vh; padding: ${margin}px }</style>${svg}`,
      );
      const bitmap = file.endsWith('.jpg')
        ? await page.screenshot({ type: 'jpeg', quality: 85 })
        : await page.screenshot({ omitBackground: true });
      await writeFile(join(root, 'src/assets/images', file), bitmap);
      process.stdout.write(`${file}  ${width} x ${height}  ${Math.ceil(bitmap.length / 1024)} KB\n`);
    }
  } finally {
    await browser.close();
  }
}

exportPictures();
