import { useRef, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { settle } from '#/api/outcome';
import { useT } from '#/i18n';
import { useLoaded } from '#/ui/loading';
import { showToast } from '#/ui/toast';
import { deleteMedia, getListing, getMedia, type ListingMedia, orderMedia } from '../client';
import { byPosition } from '../listing/order';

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
  const { value, error, isFirstLoad, reload, change } = useLoaded(loadMedia);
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
    const outcome = await settle(orderMedia(token, ids));
    if (outcome.end !== 'done') return showToast(t('escortsListing.order_failed'));
    change((now) => ({ ...now, media: outcome.answer }));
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
      .then(async () => {
        queue.waiting -= 1;
        if (queue.waiting > 0) return;
        await reload();
        // A drag that has begun meanwhile has set another order; it stays.
        if (queue.waiting === 0) setOrder((shown) => (shown === ids ? null : shown));
      });
  }

  return {
    token,
    error,
    isFirstLoad,
    reload,
    photos,
    videos,
    media,
    /** All photos, also those beyond the shown ones. */
    photoCount: allPhotos.length,
    videoEnabled: value?.videoEnabled ?? true,
    /** Shows the order of a drag; null shows the last dropped order while it is being stored, else the stored one. */
    showOrder: (ids: readonly string[] | null) =>
      setOrder(ids ?? (saves.current.waiting > 0 ? saves.current.ids : null)),
    saveOrder,
    /** Resolves when the page shows what there is then. */
    async remove(id: string) {
      const outcome = await settle(deleteMedia(token, id));
      await reload();
      return outcome;
    },
  };
}
