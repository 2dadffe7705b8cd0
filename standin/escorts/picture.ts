import { encodePng } from '../caveo/card/png.ts';

/** A picture in the light of one colour, so that photos can be told apart. */
export function picture([red, green, blue]: [number, number, number]): Buffer {
  const [width, height] = [120, 160];
  const rgb = new Uint8Array(width * height * 3);
  for (let y = 0; y < height; y += 1) {
    for (let x = 0; x < width; x += 1) {
      const light = 1 - Math.hypot(x - 60, y - 60) / 190;
      rgb.set([red * light, green * light, blue * light], (y * width + x) * 3);
    }
  }
  return encodePng(width, height, rgb);
}
