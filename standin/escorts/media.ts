import { iso } from '../clock.ts';
import type { Call } from '../http.ts';
import { refuse } from '../http.ts';
import { inOrder, type Listing, type Media, newMedia } from './listings.ts';
import { picture } from './picture.ts';

const MEBIBYTE = 1024 * 1024;

const KINDS = {
  photo: { most: 20, bytes: 10 * MEBIBYTE, types: /^image\/(jpeg|png|webp|heic|heif)$/, broken: 'bad_image' },
  video: { most: 2, bytes: 50 * MEBIBYTE, types: /^video\/(mp4|quicktime|webm)$/, broken: 'bad_video' },
};

/** The first bytes of JPEG, PNG, WebP and WebM; HEIC, MP4 and QuickTime have a mark after their length. */
const BEGINNINGS = /^(ffd8ff|89504e47|52494646|1a45dfa3|.{8}(66747970|6d6f6f76|6d646174|77696465))/;
const isReadable = (data: Buffer) => BEGINNINGS.test(data.toString('hex', 0, 12));

/** Takes the raw bytes of a call as a new photo or video of a listing. */
export function addMedia(listing: Listing, kind: Media['kind'], call: Call, now: number): Media {
  const { most, bytes, types, broken } = KINDS[kind];
  const [{ type = '', data = Buffer.alloc(0) } = {}] = call.parts;
  const same = listing.media.filter((item) => item.kind === kind);
  if (kind === 'video' && !listing.videoEnabled) refuse(403, 'video_disabled', 'Video is turned off.');
  if (same.length >= most) refuse(409, `${kind}_limit`, `A listing holds up to ${most}.`);
  if (data.length > bytes) refuse(413, 'too_large', 'That file is too large.');
  if (!types.test(type)) refuse(415, 'unsupported_type', 'That type is not supported.');
  if (!isReadable(data)) refuse(422, broken, 'That file cannot be read.');

  const position = call.query.has('position') ? Number(call.query.get('position')) : same.length;
  const item = newMedia({ kind, type, data, createdAt: now, position: Number.isInteger(position) ? position : 0 });
  listing.media.push(item);
  return item;
}

export const mediaUrl = ({ headers }: Call, { id }: Media) => `http://${headers.host}/escorts/media/${id}`;

/** Stands for the first picture of every video. */
const POSTER = `data:image/png;base64,${picture([150, 130, 190]).toString('base64')}`;

export const shownMedia = (call: Call, listing: Listing) =>
  inOrder(listing.media).map((item) => ({
    id: item.id,
    kind: item.kind,
    state: item.state,
    reject_reason: item.rejectReason ?? null,
    position: item.position,
    created_at: iso(item.createdAt),
    url: mediaUrl(call, item),
    poster: item.kind === 'video' ? POSTER : null,
  }));
