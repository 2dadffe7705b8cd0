import { useEffect, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { ApiError, messageOf } from '#/api/http';
import { pickAvatarPhoto, removeMyPhoto, uploadMyPhoto } from '#/api/myAvatar';
import { useMyAvatar } from '#/api/useMyAvatar';
import { useT } from '#/i18n';

type Source = 'camera' | 'library';

const REVIEW_POLL_MS = 10000;

const photoMessage = (error: unknown): string =>
  error instanceof ApiError && error.code === 'AVATAR_NOT_PROFESSIONAL'
    ? 'Only verified professionals can add a photo.'
    : messageOf(error);

/** The user's own picture, with its upload, removal and review. */
export function usePhoto() {
  const t = useT();
  const { token, user } = useAuth();
  const userId = user?.id;
  const { photoUrl, photoStatus, known, refresh } = useMyAvatar();
  const [isBusy, setBusy] = useState(false);
  const [message, setMessage] = useState<string | null>(null);

  const isInReview = photoStatus === 'pending';
  useEffect(() => {
    if (!isInReview) return;
    const timer = setInterval(refresh, REVIEW_POLL_MS);
    return () => clearInterval(timer);
  }, [isInReview, refresh]);

  async function run(change: (token: string, userId: string) => Promise<void>) {
    if (!token || !userId || isBusy) return;
    setMessage(null);
    setBusy(true);
    await change(token, userId).catch((error) => {
      setMessage(photoMessage(error));
      // The change may have been made, and only its answer lost.
      void refresh();
    });
    setBusy(false);
  }

  async function pick(source: Source) {
    try {
      return await pickAvatarPhoto(source);
    } catch {
      setMessage(t(source === 'camera' ? 'account.picture_camera_error' : 'account.picture_library_error'));
      return null;
    }
  }

  return {
    photoUrl,
    known,
    isBusy,
    message,
    canRemove: photoUrl !== null || isInReview,
    replace: (source: Source) =>
      run(async (session, id) => {
        const photo = await pick(source);
        if (photo) await uploadMyPhoto(session, id, photo);
      }),
    remove: () => run(removeMyPhoto),
  };
}

export type Photo = ReturnType<typeof usePhoto>;
