import { LETTERS } from './letters.ts';
import { encodePng } from './png.ts';

export type Colour = [red: number, green: number, blue: number];
type Point = [x: number, y: number];
type Line = Point[];

/** One colour, or a radial gradient. */
interface Ground {
  glow: Colour;
  night?: Colour;
  x?: number;
  y?: number;
  reach?: number;
}

interface Lettering {
  /** Height of the capitals in pixels. */
  size: number;
  colour: Colour;
  /** Width of the strokes, as a part of the size. */
  weight?: number;
  /** Between two letters, as a part of the size. */
  spacing?: number;
}

const WEIGHT = 0.15;
const SPACING = 0.27;

/** A small drawing surface: smooth lines and shapes, and a text in round-ended strokes. */
export class Canvas {
  private readonly pixels: Uint8Array;

  constructor(
    readonly width: number,
    readonly height: number,
    { glow, night = glow, x: lightX = 0, y: lightY = 0, reach = 1 }: Ground,
  ) {
    this.pixels = new Uint8Array(width * height * 3);
    let at = 0;
    for (let y = 0; y < height; y += 1) {
      for (let x = 0; x < width; x += 1) {
        const far = Math.min(1, Math.sqrt((x - lightX) * (x - lightX) + (y - lightY) * (y - lightY)) / reach);
        for (let channel = 0; channel < 3; channel += 1) {
          this.pixels[at] = (glow[channel] as number) * (1 - far) + (night[channel] as number) * far;
          at += 1;
        }
      }
    }
  }

  /** Paints what lies within `reach` of the lines; a closed shape is filled as well. */
  paint(lines: Line[], reach: number, colour: Colour, { filled = false, alpha = 1 } = {}) {
    // Plain numbers in one row, since this is looked at for every pixel: from x, from y, to x, to y.
    const pieces = Float64Array.from(
      lines.flatMap((line) => line.slice(1).flatMap((end, index) => [...(line[index] as Point), ...end])),
    );
    const points = lines.flat();
    const spread = (axis: 0 | 1, limit: number) => {
      const values = points.map((point) => point[axis]);
      const least = Math.max(0, Math.floor(Math.min(...values) - reach - 1));
      return { least, most: Math.min(limit - 1, Math.ceil(Math.max(...values) + reach + 1)) };
    };
    const across = spread(0, this.width);
    const down = spread(1, this.height);

    for (let y = down.least; y <= down.most; y += 1) {
      for (let x = across.least; x <= across.most; x += 1) {
        const isInside = filled && encloses(pieces, x, y);
        const cover = isInside ? 1 : Math.min(1, reach + 0.5 - distanceTo(pieces, x, y));
        if (cover > 0) this.blend((y * this.width + x) * 3, colour, cover * alpha);
      }
    }
  }

  box(x: number, y: number, width: number, height: number, radius: number, colour: Colour, alpha = 1) {
    const [left, top, right, bottom] = [x + radius, y + radius, x + width - radius, y + height - radius];
    const outline: Line = [
      [left, top],
      [right, top],
      [right, bottom],
      [left, bottom],
      [left, top],
    ];
    this.paint([outline], radius, colour, { filled: true, alpha });
  }

  /** Draws a text with its capitals' top left corner at the point; returns where it ends. */
  text(text: string, x: number, y: number, { size, colour, weight = WEIGHT, spacing = SPACING }: Lettering): number {
    const unit = size / 10;
    const reach = (size * weight) / 2;
    let at = x + reach;
    for (const character of text) {
      const [width, strokes] = letter(character);
      const lines = readPath(strokes).map((line) => line.map(([px, py]): Point => [at + px * unit, y + py * unit]));
      if (lines.length > 0) this.paint(lines, reach, colour);
      at += width * unit + size * spacing;
    }
    return at - size * spacing + reach;
  }

  toPng(): Buffer {
    return encodePng(this.width, this.height, this.pixels);
  }

  private blend(at: number, colour: Colour, alpha: number) {
    for (let channel = 0; channel < 3; channel += 1) {
      const before = this.pixels[at + channel] as number;
      this.pixels[at + channel] = Math.round(before + ((colour[channel] as number) - before) * alpha);
    }
  }
}

const letter = (character: string) => LETTERS[character] ?? (LETTERS['?'] as [number, string]);

export const textWidth = (text: string, size: number, spacing = SPACING): number =>
  [...text].reduce(
    (sum, character) => sum + (letter(character)[0] * size) / 10 + size * spacing,
    size * (WEIGHT - spacing),
  );

function distanceTo(pieces: Float64Array, x: number, y: number) {
  let nearest = Number.POSITIVE_INFINITY;
  for (let at = 0; at < pieces.length; at += 4) {
    const fromX = pieces[at] as number;
    const fromY = pieces[at + 1] as number;
    const dx = (pieces[at + 2] as number) - fromX;
    const dy = (pieces[at + 3] as number) - fromY;
    const along = ((x - fromX) * dx + (y - fromY) * dy) / (dx * dx + dy * dy || 1);
    const held = along < 0 ? 0 : Math.min(along, 1);
    const offX = x - fromX - held * dx;
    const offY = y - fromY - held * dy;
    const squared = offX * offX + offY * offY;
    if (squared < nearest) nearest = squared;
  }
  return Math.sqrt(nearest);
}

/** A line from the point to the left crosses the outline an odd number of times. */
function encloses(pieces: Float64Array, x: number, y: number) {
  let isInside = false;
  for (let at = 0; at < pieces.length; at += 4) {
    const fromX = pieces[at] as number;
    const fromY = pieces[at + 1] as number;
    const toX = pieces[at + 2] as number;
    const toY = pieces[at + 3] as number;
    if (fromY > y !== toY > y && x > fromX + ((y - fromY) / (toY - fromY)) * (toX - fromX)) isInside = !isInside;
  }
  return isInside;
}

const CURVE_STEPS = 10;

/** The lines of an SVG path of the commands M, L, H, V and C, its curves cut into short pieces. */
export function readPath(path: string): Line[] {
  const lines: Line[] = [];
  let [x, y] = [0, 0];
  for (const [, command = '', rest = ''] of path.matchAll(/([MLHVC])([^MLHVC]*)/g)) {
    const [a = 0, b = 0, c = 0, d = 0, e = 0, f = 0] = rest.match(/-?[\d.]+/g)?.map(Number) ?? [];
    const start: Point = [x, y];
    if (command === 'H') x = a;
    else if (command === 'V') y = a;
    else [x, y] = command === 'C' ? [e, f] : [a, b];
    if (command === 'M') {
      lines.push([[x, y]]);
      continue;
    }
    const line = lines.at(-1);
    if (command !== 'C') {
      line?.push([x, y]);
      continue;
    }
    for (let step = 1; step <= CURVE_STEPS; step += 1) {
      const t = step / CURVE_STEPS;
      const s = 1 - t;
      const mix = (p0: number, p1: number, p2: number, p3: number) =>
        s * s * s * p0 + 3 * s * s * t * p1 + 3 * s * t * t * p2 + t * t * t * p3;
      line?.push([mix(start[0], a, c, e), mix(start[1], b, d, f)]);
    }
  }
  return lines;
}
