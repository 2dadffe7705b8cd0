import { useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { deleteAccount, getMe } from '#/api/account';
import { ApiError, messageOf } from '#/api/http';
import { useT } from '#/i18n';
import { useAppLock } from '#/ui/lock';
import { showSecureAlert } from '#/ui/modal';

/** After a call whose answer got lost: a session that the back end does not know any more went with its account. */
const isGone = (token: string): Promise<boolean> =>
  getMe(token).then(
    () => false,
    (error) => error instanceof ApiError && [401, 403, 404, 410].includes(error.status),
  );

async function deleteForGood(token: string) {
  try {
    await deleteAccount(token);
  } catch (error) {
    const isUnanswered = error instanceof ApiError && error.status === 0;
    if (!isUnanswered || !(await isGone(token))) throw error;
  }
}

/** Deletes the account, and with it what the phone keeps of its user. */
export function useDeletion() {
  const t = useT();
  const { token, user, logout } = useAuth();
  const { forgetAccount } = useAppLock();
  const [isDeleting, setDeleting] = useState(false);

  async function run() {
    if (!token || isDeleting) return;
    setDeleting(true);
    const failure = await deleteForGood(token).catch((error: unknown) => ({ error }));
    if (failure) {
      setDeleting(false);
      showSecureAlert(t('account.something_went_wrong'), messageOf(failure.error));
      return;
    }
    // The account is gone: from here on each step runs whatever becomes of the others.
    await Promise.allSettled([user && forgetAccount(user.id), logout()]);
  }

  const ask = () =>
    showSecureAlert(t('account.delete_your_account'), t('account.this_permanently_deletes_your_kestrava'), [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Delete account', style: 'destructive', onPress: run },
    ]);

  return { isDeleting, ask };
}
