import { Canvas, type Colour, readPath, textWidth } from './canvas.ts';

const WIDTH = 1250;
const HEIGHT = 700;
const MARGIN = 70;
/** Height of the figures in whom the card is about. */
const LARGEST = 84;

const INK: Colour = [246, 241, 232];
const SOFT: Colour = [196, 176, 180];
const ROSE: Colour = [240, 100, 123];
const RED: Colour = [224, 43, 43];
const GLOW: Colour = [108, 30, 49];
const NIGHT: Colour = [26, 14, 20];

export interface CardContent {
  /** The number, user name or e-mail address it warns of. */
  value: string;
  reports: number;
  /** The most frequent first. */
  categories: string[];
  /** "12 Mar 2027" */
  date: string;
}

/** Draws the picture that one professional sends another: whom it is about must be readable in a chat's preview. */
export function drawCard({ value, reports, categories, date }: CardContent): Buffer {
  const canvas = new Canvas(WIDTH, HEIGHT, { glow: GLOW, night: NIGHT, x: 180, y: -60, reach: 1050 });

  drawFlag(canvas, MARGIN, 58, 0.72);
  canvas.text('CAVEO', MARGIN + 98, 82, { size: 28, colour: INK, spacing: 0.62 });
  const label = 'WARNING';
  const labelWidth = textWidth(label, 24, 0.42);
  canvas.box(WIDTH - MARGIN - labelWidth - 64, 62, labelWidth + 64, 68, 34, RED);
  canvas.text(label, WIDTH - MARGIN - labelWidth - 32, 84, { size: 24, colour: [255, 255, 255], spacing: 0.42 });

  const room = WIDTH - 2 * MARGIN;
  const size = Math.min(LARGEST, (LARGEST * room) / textWidth(value, LARGEST));
  canvas.text(value, MARGIN, 278 - size, { size, colour: INK, weight: 0.17 });
  const after = canvas.text(String(reports), MARGIN, 328, { size: 42, colour: ROSE, weight: 0.18 });
  canvas.text(reports === 1 ? 'red flag' : 'red flags', after + 26, 328, { size: 42, colour: ROSE, weight: 0.16 });

  drawCategories(canvas, categories, room);

  canvas.box(MARGIN, 578, room, 2, 1, INK, 0.16);
  canvas.text('For verified professionals only. Never post it publicly.', MARGIN, 614, {
    size: 21,
    colour: SOFT,
    weight: 0.13,
  });
  canvas.text(date, WIDTH - MARGIN - textWidth(date, 21), 614, { size: 21, colour: SOFT, weight: 0.13 });
  return canvas.toPng();
}

function drawCategories(canvas: Canvas, categories: string[], room: number) {
  const size = 25;
  const height = 62;
  let [x, y] = [MARGIN, 418];
  for (const category of categories) {
    const width = textWidth(category, size) + 56;
    if (x + width > MARGIN + room) [x, y] = [MARGIN, y + height + 14];
    if (y > 500) return;
    canvas.box(x, y, width, height, height / 2, INK, 0.1);
    canvas.text(category, x + 28, y + 18, { size, colour: INK, weight: 0.14 });
    x += width + 14;
  }
}

function drawFlag(canvas: Canvas, x: number, y: number, scale: number) {
  const place = (path: string) =>
    readPath(path).map((line) => line.map(([px, py]): [number, number] => [x + (px - 13) * scale, y + py * scale]));
  canvas.paint(place('M20 11V89'), 7 * scale, INK);
  const flag = 'M36 12C56 2 70 24 97 9C98 47 83 66 60 66C50 66 44 62 36 65V12';
  canvas.paint(place(flag), 0, ROSE, { filled: true });
}
