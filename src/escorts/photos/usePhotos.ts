import { useRef, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { useT } from '#/i18n';
import { useLoaded } from '#/ui/loading';
import { showToast } from '#/ui/toast';
import { deleteMedia, getListing, getMedia, type ListingMedia, setMediaPosition } from '../client';
import { confirmed } from '../confirmed';
import { reorderCalls } from '../listing/order';

/** A listing shows so many photos, and the app lets her add no more. */
export const SHOWN_PHOTOS = 10;

const byPosition = (one: ListingMedia, other: ListingMedia) =>
  one.position - other.position || (one.created_at ?? '').localeCompare(other.created_at ?? '');

async function loadMedia(token: string) {
  const [media, videoEnabled] = await Promise.all([
    getMedia(token),
    // Whether videos can be added is worth no failure.
    getListing(token).then(
      (listing) => listing.videoEnabled,
      () => true,
    ),
  ]);
  return { media, videoEnabled };
}

/** The listing's photos and videos. No load moves a photo while one is held or an order is being stored. */
export function usePhotos() {
  const { token } = useAuth();
  const t = useT();
  const { value, error, isFirstLoad, reload, lookUp, change } = useLoaded(loadMedia);
  // Her own order, from the moment a photo is taken up until it is stored.
  const [order, setOrder] = useState<readonly string[] | null>(null);
  const saves = useRef({ last: Promise.resolve(), waiting: 0, ids: [] as readonly string[] });

  const media = value?.media ?? [];
  const allPhotos = media.filter(({ kind = 'photo' }) => kind === 'photo').sort(byPosition);
  const videos = media.filter(({ kind }) => kind === 'video').sort(byPosition);
  const placeOf = ({ id }: ListingMedia) => {
    const place = order?.indexOf(id) ?? -1;
    return place < 0 ? Number.MAX_SAFE_INTEGER : place;
  };
  const photos = (order ? [...allPhotos].sort((one, other) => placeOf(one) - placeOf(other)) : allPhotos).slice(
    0,
    SHOWN_PHOTOS,
  );

  async function store(ids: readonly string[]) {
    // What earlier drops have stored counts, so it is read anew: this runs after them.
    const stored = new Map((await getMedia(token)).map(({ id, position }) => [id, position]));
    const calls = reorderCalls(ids.filter((id) => stored.has(id)).map((id) => ({ id, position: stored.get(id) })));
    for (const { id, position } of calls) await setMediaPosition(token, id, position);
    if (calls.length === 0) return;
    const placed = new Map(calls.map(({ id, position }) => [id, position]));
    change((now) => ({
      ...now,
      media: now.media.map((item) => ({ ...item, position: placed.get(item.id) ?? item.position })),
    }));
    showToast(t('escortsListing.order_saved'));
  }

  /** Drops are stored one after the other; the last of them leaves the order to the back end again. */
  function saveOrder(ids: readonly string[]) {
    setOrder(ids);
    const queue = saves.current;
    queue.waiting += 1;
    queue.ids = ids;
    queue.last = queue.last
      .then(() => store(ids))
      .catch(() => showToast(t('escortsListing.order_failed')))
      .then(async () => {
        queue.waiting -= 1;
        if (queue.waiting > 0) return;
        await reload();
        // A photo that was taken up meanwhile keeps its place under the finger.
        if (queue.waiting === 0) setOrder((shown) => (shown === ids ? null : shown));
      });
  }

  /** Resolves when the back end has the new photo or video and the page shows it. */
  async function add(kind: 'photo' | 'video', upload: Promise<void>) {
    const known = new Set(media.map(({ id }) => id));
    const isNew = (item: ListingMedia) => (item.kind ?? 'photo') === kind && !known.has(item.id);
    await confirmed(upload.then(reload), async () => (await lookUp())?.media.some(isNew) ?? false);
    showToast(t('escortsMedia.added_in_review'));
  }

  async function remove(id: string) {
    const isOther = (item: ListingMedia) => item.id !== id;
    await confirmed(deleteMedia(token, id).then(reload), async () => (await lookUp())?.media.every(isOther) ?? false);
  }

  return {
    token,
    error,
    isFirstLoad,
    reload,
    photos,
    videos,
    /** Those that are not shown count, too. */
    photoCount: allPhotos.length,
    /** Behind all others, also after deletions. */
    nextPosition: Math.max(allPhotos.length, ...allPhotos.map(({ position }) => position + 1)),
    videoEnabled: value?.videoEnabled ?? true,
    /** Shows an order that is not final yet; null goes back to the last one that was dropped or is stored. */
    showOrder: (ids: readonly string[] | null) =>
      setOrder(ids ?? (saves.current.waiting > 0 ? saves.current.ids : null)),
    saveOrder,
    add,
    remove,
  };
}
