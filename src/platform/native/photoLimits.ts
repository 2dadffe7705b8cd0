/** The longest side in pixels, and the size of the file, that a photo of an ID may have. */
export const ID_PHOTO_MAX_DIM = 1600;
export const ID_PHOTO_MAX_BYTES = 716_800;

/** The same for a photo that the user picks or takes: small enough to be sent in a message. */
export const PICKED_PHOTO_MAX_DIM = 2048;
export const PICKED_PHOTO_MAX_BYTES = 2_000_000;
