import { useEffect } from 'react';
import { useAuth } from '#/api/AuthProvider';
import type { UserProfile } from '#/api/account';
import { loadProfile } from '#/api/myAvatar';
import { withTexts } from '#/api/records';
import { inBackground } from '#/base/inBackground';
import { useAccessibleApps } from '#/gates';
import { useLoaded } from '#/ui/loading';
import { rolesFromApps, shownAccount } from './rules';

const TEXTS = ['workingName', 'email', 'username', 'verificationStatus', 'createdAt', 'dateOfBirth', 'phone'] as const;

const loadAccount = async (token: string, userId: string) => withTexts(await loadProfile(token, userId), ...TEXTS);

/** The user's own account, loaded each time the page comes to the front; all its views share it. */
export function useProfile() {
  const { token, user, updateCachedUser } = useAuth();
  const { value, error, change, isLoading, reload } = useLoaded(loadAccount, user?.id ?? '');
  const { apps } = useAccessibleApps();
  const profile = value ?? null;
  const { usernameChangeAvailable, ...record } = shownAccount(profile, user);

  // The session's record, which the rest of the app shows, follows what was changed elsewhere. Only a new answer counts:
  // a renewed token may have brought a newer record.
  useEffect(() => {
    if (token && value) inBackground(updateCachedUser(token, record));
  }, [value]);

  return {
    profile,
    account: { ...record, usernameChangeAvailable },
    roles: rolesFromApps(apps ?? []),
    error,
    isLoading,
    reload,
    /** Takes over what the back end has answered to a change. */
    patch(changes: Partial<UserProfile>) {
      if (profile) change((known) => ({ ...known, ...changes }));
      // An answer that is still under way may be older than the change.
      else void reload();
    },
  };
}

export type Profile = ReturnType<typeof useProfile>;
