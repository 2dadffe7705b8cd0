import { mediaPicker } from '#/platform/native/mediaPicker';
import type { ChatMedia } from '../core/media';

/** A photo from the camera or the library; null when none was taken. */
export async function pickImage(source: 'library' | 'camera' = 'library'): Promise<ChatMedia | null> {
  const picked = await mediaPicker.pickImage?.(source);
  return picked?.base64 ? { mime: picked.mime ?? 'image/jpeg', b64: picked.base64 } : null;
}
