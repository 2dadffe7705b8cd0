import { useRef, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { createAttempts, settle } from '#/api/outcome';
import { useT } from '#/i18n';
import { useLoaded } from '#/ui/loading';
import { showToast } from '#/ui/toast';
import { deleteMedia, getListing, getMedia, type ListingMedia, orderMedia } from '../client';
import { byPosition } from '../listing/order';

/** The number of photos that the app shows and lets a provider add. */
export const SHOWN_PHOTOS = 10;

async function loadMedia(token: string): Promise<{ media: readonly ListingMedia[]; videoEnabled: boolean }> {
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
  const [attempt] = useState(createAttempts);
  const saves = useRef({
    /** What the last of the orders under way has left. */
    last: Promise.resolve<readonly ListingMedia[] | undefined>(undefined),
    waiting: 0,
    ids: [] as readonly string[],
  });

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

  /** Resolves with what the listing holds then, if that is known. */
  async function store(ids: readonly string[], before: readonly ListingMedia[]) {
    const outcome = await settle(orderMedia(token, before, ids));
    if (outcome.end !== 'done') {
      showToast(t('escortsListing.order_failed'));
      return (await lookUp())?.media;
    }
    change((now) => ({ ...now, media: outcome.answer }));
    showToast(t('escortsListing.order_saved'));
    return outcome.answer;
  }

  /** Stores the order of a drop, after those of earlier drops. */
  function saveOrder(ids: readonly string[]) {
    setOrder(ids);
    const queue = saves.current;
    queue.waiting += 1;
    queue.ids = ids;
    queue.last = queue.last
      .then((placed = media) => store(ids, placed))
      .then((placed) => {
        queue.waiting -= 1;
        if (queue.waiting > 0) return placed;
        // A drag that has begun meanwhile has set another order; it stays.
        setOrder((shown) => (shown === ids ? null : shown));
        return undefined;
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
      const outcome = await attempt(deleteMedia(token, id), id);
      if (outcome.end === 'done') change((now) => ({ ...now, media: now.media.filter((item) => item.id !== id) }));
      else await reload();
      return outcome;
    },
  };
}
