import type { CropBox } from './idCheck';
import { hasNativeModule, nativeModule } from './module';

export interface PickedImage {
  base64?: string;
  mime?: string;
}

export interface CroppedPhoto {
  uri: string;
  width: number;
  height: number;
}

interface MediaPicker {
  pickImage(source: 'library' | 'camera'): Promise<PickedImage | null>;
  /** The edges are fractions of the photo as it stands upright. */
  compressPhotoCropped(
    uri: string,
    left: number,
    top: number,
    right: number,
    bottom: number,
    maxSide: number,
    maxBytes: number,
  ): Promise<CroppedPhoto>;
  compressPhoto(uri: string, maxSide: number, maxBytes: number): Promise<{ uri: string; bytes: number }>;
}

export const mediaPicker = nativeModule<MediaPicker>('MediaPicker');

/** The longest side in pixels, and the size of the file, that a photo of an ID may have. */
export const ID_PHOTO_MAX_DIM = 1600;
export const ID_PHOTO_MAX_BYTES = 716_800;

function compressor() {
  if (!hasNativeModule('MediaPicker')) throw new Error('compressPhoto: native module missing');
  return mediaPicker as MediaPicker;
}

/** Writes the part of a photo that lies in the box into a small JPEG file of its own. */
export async function compressPhotoCropped(uri: string, { left, top, right, bottom }: CropBox): Promise<CroppedPhoto> {
  return compressor().compressPhotoCropped(uri, left, top, right, bottom, ID_PHOTO_MAX_DIM, ID_PHOTO_MAX_BYTES);
}

export async function compressPhoto(photo: string): Promise<{ uri: string; bytes: number }> {
  const { uri, bytes } = await compressor().compressPhoto(photo, ID_PHOTO_MAX_DIM, ID_PHOTO_MAX_BYTES);
  return { uri, bytes };
}
