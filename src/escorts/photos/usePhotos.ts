import { useRef, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { useT } from '#/i18n';
import { useLoaded } from '#/ui/loading';
import { showToast } from '#/ui/toast';
import { deleteMedia, getListing, getMedia, type ListingMedia, setMediaPosition } from '../client';
import { confirmed } from '../confirmed';
import { byPosition, reorderCalls } from '../listing/order';

/** The number of photos that the app shows and lets a provider add. */
export const SHOWN_PHOTOS = 10;

async function loadMedia(token: string) {
  const [media, videoEnabled] = await Promise.all([
    getMedia(token),
    // Without the listing, videos count as allowed; the photos are shown all the same.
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
  // The ids in the order of a drag or a drop, until that order is stored.
  const [order, setOrder] = useState<readonly string[] | null>(null);
  const saves = useRef({ last: Promise.resolve(), waiting: 0, ids: [] as readonly string[] });

  const media = value?.media ?? [];
  const allPhotos = media.filter(({ kind }) => kind === 'photo').sort(byPosition);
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
    // Earlier drops have changed the stored positions, so they are read anew.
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

  /** Stores the order of a drop, after those of earlier drops. After the last one the stored order is shown again. */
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
        // A drag that has begun meanwhile has set another order; it stays.
        if (queue.waiting === 0) setOrder((shown) => (shown === ids ? null : shown));
      });
  }

  /** Resolves when the back end has the new photo or video and the page shows it. */
  async function add(kind: 'photo' | 'video', upload: Promise<void>) {
    const known = new Set(media.map(({ id }) => id));
    const isNew = (item: ListingMedia) => item.kind === kind && !known.has(item.id);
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
    /** All photos, also those beyond the shown ones. */
    photoCount: allPhotos.length,
    /** The position behind all photos. After deletions it can be above their number. */
    nextPosition: Math.max(allPhotos.length, ...allPhotos.map(({ position }) => position + 1)),
    videoEnabled: value?.videoEnabled ?? true,
    /** Shows the order of a drag; null shows the last dropped order while it is being stored, else the stored one. */
    showOrder: (ids: readonly string[] | null) =>
      setOrder(ids ?? (saves.current.waiting > 0 ? saves.current.ids : null)),
    saveOrder,
    add,
    remove,
  };
}
