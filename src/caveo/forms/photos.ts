import { mediaPicker } from '#/platform/native/mediaPicker';
import type { ReportPhoto } from '../client';

export const MAX_PHOTOS = 5;

export type PhotoSource = 'camera' | 'library';

/**
 * Lets the member take a photo, or choose as many as there is room for. Nothing comes of a picker that is cancelled, fails
 * or is missing.
 */
export async function pickPhotos(source: PhotoSource, room: number): Promise<ReportPhoto[]> {
  try {
    const picked =
      source === 'library' && mediaPicker.pickImages
        ? await mediaPicker.pickImages(room)
        : [await mediaPicker.pickImage?.(source)];
    const now = Date.now();
    return picked
      .filter((image) => image?.base64)
      .map((image, index) => {
        const type = image?.mime || 'image/jpeg';
        return { uri: `data:${type};base64,${image?.base64}`, type, fileName: `report-photo-${now}-${index}.jpg` };
      });
  } catch {
    return [];
  }
}
