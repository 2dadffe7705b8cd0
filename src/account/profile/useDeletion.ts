import { useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { deleteAccount, getMe } from '#/api/account';
import { isSessionOver } from '#/api/client';
import { ApiError, isRefusal, messageOf } from '#/api/http';
import { forgetAccount } from '#/api/signOut';
import { useT } from '#/i18n';
import { useAppLock } from '#/ui/lock';
import { showSecureAlert } from '#/ui/modal';

/** The session has ended: with the account, or from another phone. */
const wasSignedOut = (error: unknown) => isRefusal(error, 401);

/** Why the account is still there, or null. */
async function deleteForGood(token: string): Promise<unknown> {
  const failure = await deleteAccount(token).then(
    () => null,
    (error: unknown) => error,
  );
  if (!(failure instanceof ApiError) || failure.status !== 0) return failure;
  // The account may have been deleted and only the answer lost.
  return getMe(token).then(
    () => failure,
    (error: unknown) => (wasSignedOut(error) ? null : failure),
  );
}

/** Deletes the account, and with it what the phone keeps of its user. */
export function useDeletion() {
  const t = useT();
  const { token, user, logout } = useAuth();
  const { forgetAccount: forgetPin } = useAppLock();
  const [isDeleting, setDeleting] = useState(false);

  async function run() {
    // The question may have been left open until another user has signed in.
    if (!token || isSessionOver(token) || isDeleting) return;
    setDeleting(true);
    const failure = await deleteForGood(token);
    if (failure) showSecureAlert(t('account.something_went_wrong'), messageOf(failure));
    if (failure && !wasSignedOut(failure)) return setDeleting(false);
    // Each of these runs even when the other fails.
    await Promise.allSettled([user && forgetPin(user.id), logout()]);
    // After the sign-out, when nothing writes conversations any more; and only if the account is certainly deleted.
    if (user && !failure) await forgetAccount(user.id);
  }

  const ask = () =>
    showSecureAlert(t('account.delete_your_account'), t('account.this_permanently_deletes_your_kestrava'), [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Delete account', style: 'destructive', onPress: run },
    ]);

  return { isDeleting, ask };
}
