import type { CropBox } from './idCheck';
import { hasNativeModule, nativeModule } from './module';
import { ID_PHOTO_MAX_BYTES, ID_PHOTO_MAX_DIM } from './photoLimits';

export interface PickedImage {
  base64?: string;
  mime?: string;
  width?: number;
  height?: number;
}

export interface PickedVideo {
  uri: string;
  mime?: string;
  durationMs?: number;
  sizeBytes?: number;
}

/** Any answer of the back end, whatever its status. */
export interface NativeUploadResult {
  status: number;
  body: string;
}

export interface CroppedPhoto {
  uri: string;
  width: number;
  height: number;
}

export interface MediaPicker {
  pickImage(source: 'library' | 'camera'): Promise<PickedImage | null>;
  /** Several from the library, as many as `limit` at most. */
  pickImages(limit: number): Promise<PickedImage[]>;
  pickVideo(): Promise<Partial<PickedVideo> | null>;
  /** Sends the file as the whole body of a POST, read from the phone's disk. Fails when no answer came. */
  uploadVideo(uri: string, url: string, authorization: string, mime: string): Promise<NativeUploadResult>;
  /** The edges are fractions of the photo turned upright. */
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

/** Lets the user choose a video. Null when she chose none, or the phone has no picker; a failure is the caller's. */
export async function pickVideo(): Promise<PickedVideo | null> {
  const picked = await mediaPicker.pickVideo?.();
  return picked?.uri ? { ...picked, uri: picked.uri } : null;
}

export async function nativeUploadVideo(
  uri: string,
  url: string,
  authorization: string,
  mime: string,
): Promise<NativeUploadResult> {
  if (!mediaPicker.uploadVideo) throw new Error('Video upload is unavailable on this build.');
  return mediaPicker.uploadVideo(uri, url, authorization, mime);
}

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
