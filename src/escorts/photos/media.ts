import { isUnreadable, uploadWithProgress } from '#/api/http';
import { type Change, newEntry } from '#/api/outcome';
import { base64ToBytes } from '#/platform/crypto';
import { nativeUploadVideo, type PickedImage, type PickedVideo } from '#/platform/native/mediaPicker';
import { ESCORTS_BASE, EscortsError, escortsAnswerError, getMedia, type ListingMedia, withSession } from '../client';

const MEGABYTE = 1024 * 1024;

/** What the back end takes. The page itself offers to add fewer photos: `SHOWN_PHOTOS`. */
export const MEDIA_CAPS = {
  photoCount: 20,
  photoBytes: 10 * MEGABYTE,
  photoTypes: ['image/jpeg', 'image/png', 'image/webp', 'image/heic', 'image/heif'],
  videoCount: 2,
  videoBytes: 50 * MEGABYTE,
  videoSeconds: 15,
};

const PHOTO_LIMIT_MS = 120000;
/** Videos may be this much longer than `videoSeconds`. */
const LENGTH_SLACK_S = 0.5;

export const VIDEO_TOO_LARGE_MESSAGE = 'That video is too large. Record a shorter clip or at a lower quality.';
export const VIDEO_TOO_LONG_MESSAGE = 'Video must be 15 seconds or less.';

/** Why a picked photo cannot be added to a listing that holds `photoCount` photos; null if it can. */
export function precheckPhoto({ base64 = '', mime }: PickedImage, photoCount: number): string | null {
  if (photoCount >= MEDIA_CAPS.photoCount) {
    return `You already have ${MEDIA_CAPS.photoCount} photos. Delete one to add another.`;
  }
  if (mime && !MEDIA_CAPS.photoTypes.includes(mime.toLowerCase())) {
    return 'That file type is not supported. Use a JPEG, PNG, WebP or HEIC image.';
  }
  const bytes = Math.floor((base64.replace(/[^A-Za-z0-9+/]/g, '').length * 3) / 4);
  return bytes > MEDIA_CAPS.photoBytes ? 'That photo is too large (over 10 MB). Please choose a smaller one.' : null;
}

/** The same for a video. A length, size or type that the phone does not report is not checked here. */
export function precheckVideo({ durationMs = 0, sizeBytes = 0, mime }: PickedVideo, videoCount: number): string | null {
  if (videoCount >= MEDIA_CAPS.videoCount) {
    return `You already have ${MEDIA_CAPS.videoCount} videos. Delete one to add another.`;
  }
  if (durationMs > (MEDIA_CAPS.videoSeconds + LENGTH_SLACK_S) * 1000) return VIDEO_TOO_LONG_MESSAGE;
  if (sizeBytes > MEDIA_CAPS.videoBytes) return VIDEO_TOO_LARGE_MESSAGE;
  return mime && !mime.toLowerCase().startsWith('video/') ? 'That file is not a video. Send an MP4 or MOV.' : null;
}

const UNUSABLE_VIDEO = 'That video could not be used. Send a short MP4 or MOV.';

const MEDIA_ERRORS: Readonly<Record<string, string>> = {
  photo_limit: `You can have up to ${MEDIA_CAPS.photoCount} photos. Delete one to add another.`,
  video_limit: `You can have up to ${MEDIA_CAPS.videoCount} videos. Delete one to add another.`,
  too_large: 'That file is too large. Please try a smaller one.',
  too_long: `Videos can be up to ${MEDIA_CAPS.videoSeconds} seconds.`,
  unsupported_type: 'That file type is not supported.',
  bad_image: 'That image could not be read. Please try another.',
  bad_video: UNUSABLE_VIDEO,
  bad_format: UNUSABLE_VIDEO,
  video_disabled: 'Video is turned off for your account.',
};

/** The text for an error code of the back end. */
export const mediaErrorMessage = (code: string | undefined, fallback: string): string =>
  (code !== undefined && Object.hasOwn(MEDIA_ERRORS, code) && MEDIA_ERRORS[code]) || fallback;

export function videoRefusalMessage(code: string | undefined, message: string): string {
  if (code === 'too_large') return VIDEO_TOO_LARGE_MESSAGE;
  if (code === 'too_long') return VIDEO_TOO_LONG_MESSAGE;
  return message.trim() ? message : 'Could not add the video.';
}

interface UploadAnswer {
  status: number;
  text: string;
}

/** Makes an upload with the session. Every failure before an answer came has the same message. */
async function upload(token: string | null, unreachable: string, send: (session: string) => Promise<UploadAnswer>) {
  const { status, text } = await withSession(token, send).catch(() => {
    throw new EscortsError(0, unreachable);
  });
  const isOk = status >= 200 && status <= 299;
  // A hotel's or a firewall's page in the place of the answer.
  if (isOk && isUnreadable(text)) throw new EscortsError(0, unreachable);
  if (isOk) return;
  throw escortsAnswerError(status, text, `Upload failed (${status})`);
}

/** Phones break long base64 text into lines, and some leave out the "=" at its end. */
function withoutGaps(base64: string): string {
  const text = base64.replace(/[^A-Za-z0-9+/]/g, '');
  return text.padEnd(Math.ceil(text.length / 4) * 4, '=');
}

/** Adds a photo or a video to `media`, which is what the page shows. */
const added = (
  token: string | null,
  wanted: 'photo' | 'video',
  media: readonly ListingMedia[],
  send: () => Promise<void>,
): Change => ({
  send,
  find: newEntry(media, async () => (await getMedia(token)).filter(({ kind }) => kind === wanted)),
});

/** The photo's bytes are the whole body. It goes behind all others. */
export const uploadPhoto = (token: string | null, photo: PickedImage, media: readonly ListingMedia[]) =>
  added(token, 'photo', media, async () => {
    const photos = media.filter(({ kind }) => kind === 'photo');
    // After deletions the last position can be above the number of photos.
    const position = Math.max(photos.length, ...photos.map((item) => item.position + 1));
    const bytes = new Uint8Array(base64ToBytes(withoutGaps(photo.base64 ?? '')));
    await upload(token, 'Could not upload. Check your connection and try again.', (session) =>
      uploadWithProgress(
        `${ESCORTS_BASE}/v1/provider/media/upload?position=${position}`,
        {
          method: 'POST',
          headers: { Authorization: `Bearer ${session}`, 'Content-Type': photo.mime || 'image/jpeg' },
          body: bytes,
        },
        undefined,
        PHOTO_LIMIT_MS,
        PHOTO_LIMIT_MS,
      ),
    );
  });

/** The phone sends the file by itself: a video is never read into memory. */
export const uploadVideo = (token: string | null, { uri, mime }: PickedVideo, media: readonly ListingMedia[]) =>
  added(token, 'video', media, () =>
    upload(token, 'Could not upload the video. Check your connection and try again.', async (session) => {
      const url = `${ESCORTS_BASE}/v1/provider/media/video`;
      const { status, body } = await nativeUploadVideo(uri, url, `Bearer ${session}`, mime || 'video/mp4');
      const isBareRefusal = status === 413 && escortsAnswerError(status, body).code === undefined;
      return { status, text: isBareRefusal ? '{"error":{"code":"too_large"}}' : body };
    }),
  );
