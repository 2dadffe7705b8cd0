import type { CropBox } from './idCheck';

/** The longest side in pixels, and the size of the file, that a photo of an ID may have. */
export const ID_PHOTO_MAX_DIM = 1600;
export const ID_PHOTO_MAX_BYTES = 716_800;

/** The same for a photo that the user picks or takes: small enough to be sent in a message. */
export const PICKED_PHOTO_MAX_DIM = 2048;
export const PICKED_PHOTO_MAX_BYTES = 2_000_000;

/** Tried in this order until the file is small enough; then the photo gets smaller. */
export const JPEG_QUALITIES = [0.9, 0.8, 0.7, 0.6];

export const WHOLE_PHOTO: CropBox = { left: 0, top: 0, right: 1, bottom: 1 };
