import { useEffect, useSyncExternalStore } from 'react';
import { onAppActive } from '#/platform/appState';
import { useAuth } from './AuthProvider';
import { isMyAvatarFresh, myAvatar, refreshMyAvatar } from './myAvatar';

/** The picture of this user; `known` is false while nothing has been read, and for everybody else's. */
export function useMyAvatarEntry(userId: string | undefined) {
  const current = useSyncExternalStore(myAvatar.subscribe, myAvatar.get);
  const own = current && current.userId === userId ? current : null;
  return { entry: own, known: own !== null };
}

export function useMyAvatar() {
  const { token, user } = useAuth();
  const userId = user?.id;
  const { entry: own, known } = useMyAvatarEntry(userId);

  useEffect(() => {
    if (!isMyAvatarFresh(token)) void refreshMyAvatar(token, userId);
    return onAppActive((active) => {
      if (active) void refreshMyAvatar(token, userId);
    });
  }, [token, userId]);

  return {
    avatarKey: own?.avatarKey ?? null,
    photoUrl: own?.photoUrl ?? null,
    photoStatus: own?.photoStatus ?? null,
    known,
    refresh: () => refreshMyAvatar(token, userId),
  };
}
