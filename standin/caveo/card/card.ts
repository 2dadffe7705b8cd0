import { Canvas, type Colour, readPath, textWidth } from './canvas.ts';

const WIDTH = 1250;
const HEIGHT = 700;
const MARGIN = 70;
/** Height of the figures in whom the card is about. */
const LARGEST = 112;

const INK: Colour = [246, 241, 232];
const SOFT: Colour = [196, 176, 180];
const ROSE: Colour = [240, 100, 123];
const RED: Colour = [224, 43, 43];
const GLOW: Colour = [108, 30, 49];
const NIGHT: Colour = [26, 14, 20];

interface CardContent {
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

  drawFlag(canvas, MARGIN, 48, 0.72);
  canvas.text('CAVEO', MARGIN + 98, 72, { size: 28, colour: INK, spacing: 0.62 });
  const label = 'WARNING';
  const labelWidth = textWidth(label, 24, 0.42);
  canvas.box(WIDTH - MARGIN - labelWidth - 64, 52, labelWidth + 64, 68, 34, RED);
  canvas.text(label, WIDTH - MARGIN - labelWidth - 32, 74, { size: 24, colour: [255, 255, 255], spacing: 0.42 });

  const room = WIDTH - 2 * MARGIN;
  const size = Math.min(LARGEST, (LARGEST * room) / textWidth(value, LARGEST));
  canvas.text(value, MARGIN, 296 - size, { size, colour: INK, weight: 0.17 });
  const after = canvas.text(String(reports), MARGIN, 338, { size: 42, colour: ROSE, weight: 0.18 });
  canvas.text(reports === 1 ? 'red flag' : 'red flags', after + 26, 338, { size: 42, colour: ROSE, weight: 0.16 });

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

/** All of them, in letters as large as two rows allow. */
function drawCategories(canvas: Canvas, categories: string[], room: number, largest = 29) {
  const height = largest * 2.35;
  const boxes: { category: string; x: number; y: number; width: number }[] = [];
  let [x, y] = [MARGIN, 416];
  for (const category of categories) {
    const width = textWidth(category, largest) + largest * 1.9;
    if (x + width > MARGIN + room) [x, y] = [MARGIN, y + height + 12];
    boxes.push({ category, x, y, width });
    x += width + 14;
  }
  if (y + height > 566) return drawCategories(canvas, categories, room, largest - 1);
  for (const box of boxes) {
    canvas.box(box.x, box.y, box.width, height, height / 2, INK, 0.1);
    canvas.text(box.category, box.x + largest * 0.95, box.y + largest * 0.67, {
      size: largest,
      colour: INK,
      weight: 0.14,
    });
  }
}

function drawFlag(canvas: Canvas, x: number, y: number, scale: number) {
  const place = (path: string) =>
    readPath(path).map((line) => line.map(([px, py]): [number, number] => [x + (px - 13) * scale, y + py * scale]));
  canvas.paint(place('M20 11V89'), 7 * scale, INK);
  const flag = 'M36 12C56 2 70 24 97 9C98 47 83 66 60 66C50 66 44 62 36 65V12';
  canvas.paint(place(flag), 0, ROSE, { filled: true });
}
