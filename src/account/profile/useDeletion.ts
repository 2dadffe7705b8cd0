import { useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { deleteAccount, getMe } from '#/api/account';
import { ApiError, isRefusal, messageOf } from '#/api/http';
import { forgetAccount } from '#/api/signOut';
import { useT } from '#/i18n';
import { useAppLock } from '#/ui/lock';
import { showSecureAlert } from '#/ui/modal';

/** The back end does not know the session any more: it went with the account, or another phone has ended it. */
const isSessionOver = (error: unknown) => isRefusal(error, 401);

/** Why the account is still there, or null. */
async function deleteForGood(token: string): Promise<unknown> {
  const failure = await deleteAccount(token).then(
    () => null,
    (error: unknown) => error,
  );
  if (!(failure instanceof ApiError) || failure.status !== 0) return failure;
  // The answer may have got lost after the account had gone.
  return getMe(token).then(
    () => failure,
    (error: unknown) => (isSessionOver(error) ? null : failure),
  );
}

/** Deletes the account, and with it what the phone keeps of its user. */
export function useDeletion() {
  const t = useT();
  const { token, user, logout } = useAuth();
  const { forgetAccount: forgetPin } = useAppLock();
  const [isDeleting, setDeleting] = useState(false);

  async function run() {
    if (!token || isDeleting) return;
    setDeleting(true);
    const failure = await deleteForGood(token);
    if (failure) showSecureAlert(t('account.something_went_wrong'), messageOf(failure));
    if (failure && !isSessionOver(failure)) return setDeleting(false);
    // From here on each step runs whatever becomes of the other.
    await Promise.allSettled([user && forgetPin(user.id), logout()]);
    // After the sign-out nothing writes these any more. Conversations go only where the account is known to be gone.
    if (user && !failure) await forgetAccount(user.id);
  }

  const ask = () =>
    showSecureAlert(t('account.delete_your_account'), t('account.this_permanently_deletes_your_kestrava'), [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Delete account', style: 'destructive', onPress: run },
    ]);

  return { isDeleting, ask };
}
