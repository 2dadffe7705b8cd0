import { fetchUncached } from '../fetch';
import type { NativeUploadResult, PickedImage, PickedVideo } from './mediaPicker';
import { shrinkPhoto, WHOLE_PHOTO } from './photoCompression.web';
import { PICKED_PHOTO_MAX_BYTES, PICKED_PHOTO_MAX_DIM } from './photoLimits';

/** The browser's file dialog, in place of the phone's gallery and camera. Null when it is closed without a choice. */
function pickFile(accept: string, capture?: string): Promise<File | null> {
  const input = document.createElement('input');
  input.type = 'file';
  input.accept = accept;
  if (capture) input.capture = capture;
  return new Promise((resolve) => {
    input.addEventListener('cancel', () => resolve(null));
    input.addEventListener('change', () => resolve(input.files?.[0] ?? null));
    input.click();
  });
}

export function base64Of(file: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onerror = () => reject(reader.error);
    reader.onload = () => resolve(String(reader.result).split(',')[1] ?? '');
    reader.readAsDataURL(file);
  });
}

export async function pickImage(source: 'library' | 'camera'): Promise<PickedImage | null> {
  const chosen = await pickFile('image/*', source === 'camera' ? 'environment' : undefined);
  if (!chosen) return null;
  const address = URL.createObjectURL(chosen);
  try {
    const photo = await shrinkPhoto(address, WHOLE_PHOTO, PICKED_PHOTO_MAX_DIM, PICKED_PHOTO_MAX_BYTES);
    return { mime: 'image/jpeg', base64: await base64Of(photo.file), width: photo.width, height: photo.height };
  } finally {
    URL.revokeObjectURL(address);
  }
}

export async function pickVideo(): Promise<PickedVideo | null> {
  const file = await pickFile('video/*');
  if (!file) return null;
  const uri = URL.createObjectURL(file);
  return { uri, mime: file.type, sizeBytes: file.size, durationMs: await durationOf(uri) };
}

/** Undefined where the browser cannot play the video. */
function durationOf(uri: string): Promise<number | undefined> {
  const video = document.createElement('video');
  video.preload = 'metadata';
  return new Promise((resolve) => {
    video.onerror = () => resolve(undefined);
    video.onloadedmetadata = () =>
      resolve(Number.isFinite(video.duration) ? Math.round(video.duration * 1000) : undefined);
    video.src = uri;
  });
}

export async function uploadVideo(
  uri: string,
  url: string,
  authorization: string,
  mime: string,
): Promise<NativeUploadResult> {
  const video = await (await fetch(uri)).blob();
  const response = await fetchUncached(url, {
    method: 'POST',
    headers: { Authorization: authorization, 'Content-Type': mime },
    body: video,
  });
  return { status: response.status, body: await response.text() };
}
