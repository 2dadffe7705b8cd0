import { fetchUncached } from '../fetch';
import type { NativeUploadResult, PickedImage, PickedVideo } from './mediaPicker';
import { shrinkPhoto } from './photoCompression.web';
import { PICKED_PHOTO_MAX_BYTES, PICKED_PHOTO_MAX_DIM, WHOLE_PHOTO } from './photoLimits';

/** The browser's file dialog, in place of the phone's gallery and camera. Empty when it is closed without a choice. */
function pickFiles(accept: string, options: { capture?: string; multiple?: boolean } = {}): Promise<File[]> {
  const input = Object.assign(document.createElement('input'), { type: 'file', accept, hidden: true, ...options });
  // Outside of the page, Safari forgets it while the dialog is open, and with it what is chosen.
  document.body.append(input);
  const chosen = new Promise<File[]>((resolve) => {
    input.addEventListener('cancel', () => resolve([]));
    input.addEventListener('change', () => resolve([...(input.files ?? [])]));
    input.click();
  });
  return chosen.finally(() => input.remove());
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
  const [chosen] = await pickFiles('image/*', source === 'camera' ? { capture: 'environment' } : {});
  return chosen ? take(chosen) : null;
}

export async function pickImages(limit: number): Promise<PickedImage[]> {
  const chosen = await pickFiles('image/*', { multiple: true });
  return Promise.all(chosen.slice(0, limit).map(take));
}

async function take(chosen: File): Promise<PickedImage> {
  const address = URL.createObjectURL(chosen);
  try {
    const photo = await shrinkPhoto(address, WHOLE_PHOTO, PICKED_PHOTO_MAX_DIM, PICKED_PHOTO_MAX_BYTES);
    return { mime: 'image/jpeg', base64: await base64Of(photo.file), width: photo.width, height: photo.height };
  } finally {
    URL.revokeObjectURL(address);
  }
}

export async function pickVideo(): Promise<PickedVideo | null> {
  const [file] = await pickFiles('video/*');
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
