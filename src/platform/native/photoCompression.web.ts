import type { CropBox } from './idCheck';
import type { CroppedPhoto } from './mediaPicker';
import { JPEG_QUALITIES, WHOLE_PHOTO } from './photoLimits';

/** Draws the part of a photo that lies in the box, small enough in pixels and then in bytes. */
export async function shrinkPhoto(
  uri: string,
  { left, top, right, bottom }: CropBox,
  maxSide: number,
  maxBytes: number,
) {
  const photo = await createImageBitmap(await (await fetch(uri)).blob());
  const [across, down] = [(right - left) * photo.width, (bottom - top) * photo.height];
  for (let scale = Math.min(1, maxSide / Math.max(across, down)); ; scale *= 0.8) {
    const canvas = new OffscreenCanvas(Math.round(across * scale), Math.round(down * scale));
    const paper = canvas.getContext('2d');
    paper?.drawImage(photo, left * photo.width, top * photo.height, across, down, 0, 0, canvas.width, canvas.height);
    for (const quality of JPEG_QUALITIES) {
      const file = await canvas.convertToBlob({ type: 'image/jpeg', quality });
      if (file.size <= maxBytes) return { file, width: canvas.width, height: canvas.height };
    }
  }
}

export async function compressPhotoCropped(
  uri: string,
  left: number,
  top: number,
  right: number,
  bottom: number,
  maxSide: number,
  maxBytes: number,
): Promise<CroppedPhoto> {
  const { file, width, height } = await shrinkPhoto(uri, { left, top, right, bottom }, maxSide, maxBytes);
  return { uri: URL.createObjectURL(file), width, height };
}

export async function compressPhoto(uri: string, maxSide: number, maxBytes: number) {
  const { file } = await shrinkPhoto(uri, WHOLE_PHOTO, maxSide, maxBytes);
  return { uri: URL.createObjectURL(file), bytes: file.size };
}
