import type { OpenFile } from '../../phoneFiles';

/** The parts of an MP4 or MOV file that tell the place, the camera and its owner. No player needs them. */
const TRACES = ['udta', 'meta', 'uuid'];
/** The parts that hold such parts. */
const PARENTS = ['moov', 'trak'];

/**
 * Blanks what a video tells besides its picture and sound. Android itself does so for some of the videos that are picked,
 * but not for MOV files, and on older phones for none.
 */
export function eraseTraces(file: OpenFile, start = 0, end = file.size ?? 0): void {
  let next = start;
  for (let at = start; at + 8 <= end; at = next) {
    file.offset = at;
    const head = file.readBytes(16);
    const numbers = new DataView(head.buffer, head.byteOffset, head.length);
    const kind = String.fromCharCode(...head.subarray(4, 8));
    const length = numbers.getUint32(0);
    // A length of 1 says that the real one follows, and 0 that the part goes on to the end.
    const isLong = length === 1 && head.length === 16;
    const inside = at + (isLong ? 16 : 8);
    next = length === 0 ? end : at + (isLong ? numbers.getUint32(8) * 2 ** 32 + numbers.getUint32(12) : length);
    if (next < inside || next > end) return;
    if (PARENTS.includes(kind)) eraseTraces(file, inside, next);
    if (!TRACES.includes(kind)) continue;
    file.offset = at + 4;
    file.writeBytes(Uint8Array.from('free', (letter) => letter.charCodeAt(0)));
    file.offset = inside;
    file.writeBytes(new Uint8Array(next - inside));
  }
}
