import { Canvas, type Colour } from './canvas.ts';

const GROUND: Colour = [235, 238, 242];
const THEIRS: Colour = [255, 255, 255];
const MINE: Colour = [188, 226, 199];
const GREY: Colour = [120, 126, 136];

const CHATS = [
  ['Where are you', 'I said no', 'You will regret this', 'Do not write again'],
  ['On my way', 'It is 20 past', 'Parking now', 'There is no number 48'],
];

/** A member's screenshot of a chat with a client, as the photo of a report. */
export function drawScreenshot(index: number): Buffer {
  const canvas = new Canvas(270, 360, { glow: GROUND });
  canvas.box(0, 0, 270, 44, 0, THEIRS);
  canvas.text('07700 900', 16, 17, { size: 11, colour: GREY });
  CHATS[index]?.forEach((line, row) => {
    const x = row % 2 ? 64 : 14;
    const y = 64 + row * 68;
    canvas.box(x, y, 192, 48, 14, row % 2 ? MINE : THEIRS);
    canvas.text(line, x + 14, y + 19, { size: 10, colour: [40, 44, 52] });
  });
  return canvas.toPng();
}
