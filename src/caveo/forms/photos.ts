import { mediaPicker } from '#/platform/native/mediaPicker';
import type { ReportPhoto } from '../client';

export const MAX_PHOTOS = 5;

/** Lets the member take or choose a photo. Nothing comes of a picker that is cancelled, fails or is missing. */
export async function pickPhoto(source: 'camera' | 'library'): Promise<ReportPhoto[]> {
  try {
    const picked = await mediaPicker.pickImage?.(source);
    if (!picked?.base64) return [];
    const type = picked.mime || 'image/jpeg';
    return [{ uri: `data:${type};base64,${picked.base64}`, type, fileName: `report-photo-${Date.now()}-0.jpg` }];
  } catch {
    return [];
  }
}
