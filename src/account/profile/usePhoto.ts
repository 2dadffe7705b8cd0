/*
 * Shows the user's picture and lets it be replaced or removed, while polling for as long as the
 * picture is pending. Replacing goes through two phases, picking and then uploading, and both
 * count as busy. Upload and removal share run, which puts a failure into the message.
 */
import { useEffect, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import type { ApiError } from '#/api/http';
import { pickAvatarPhoto, removeMyPhoto, uploadMyPhoto } from '#/api/myAvatar';
import type { Change } from '#/api/outcome';
import { useMyAvatar } from '#/api/useMyAvatar';
import { useT } from '#/i18n';
import { useChange } from '#/ui/loading';

type Source = 'camera' | 'library';

const REVIEW_POLL_MS = 10000;

const photoMessage = ({ code, message }: ApiError): string =>
  code === 'AVATAR_NOT_PROFESSIONAL' ? 'Only verified professionals can add a photo.' : message;

/** The user's own picture, with its upload, removal and review. */
export function usePhoto() {
  const t = useT();
  const { token, user } = useAuth();
  const userId = user?.id;
  const { photoUrl, photoStatus, known, refresh } = useMyAvatar();
  const { isBusy, make } = useChange();
  const [isPicking, setPicking] = useState(false);
  const [message, setMessage] = useState<string | null>(null);

  const isInReview = photoStatus === 'pending';
  useEffect(() => {
    // Once the status is no longer pending, the cleanup stops the timer and no new one starts.
    if (!isInReview) return;
    const timer = setInterval(refresh, REVIEW_POLL_MS);
    return () => clearInterval(timer);
  }, [isInReview, refresh]);

  async function run(change: Change, about: string) {
    setMessage(null);
    const outcome = await make(change, about);
    if (outcome && outcome.end !== 'done') setMessage(photoMessage(outcome.error));
  }

  async function pick(source: Source) {
    // A picker that throws ends as null with a message, so replace needs no error handling of its
    // own.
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
    isBusy: isBusy || isPicking,
    message,
    canRemove: photoUrl !== null || isInReview,
    async replace(source: Source) {
      // Picking is checked as well because make knows nothing of it until the upload starts.
      if (!token || !userId || isBusy || isPicking) return;
      setPicking(true);
      const photo = await pick(source);
      setPicking(false);
      // Without a photo nothing is sent, and a message set by pick stays.
      if (photo) await run(uploadMyPhoto(token, userId, photo), photo.base64);
    },
    remove: async () => token && userId && run(removeMyPhoto(token, userId), 'removal'),
  };
}

export type Photo = ReturnType<typeof usePhoto>;
