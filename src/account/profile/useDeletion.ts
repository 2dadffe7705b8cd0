import { useAuth } from '#/api/AuthProvider';
import { deleteAccount } from '#/api/account';
import { isSessionOver } from '#/api/client';
import { isRefusal } from '#/api/http';
import { useT } from '#/i18n';
import { useChange } from '#/ui/loading';
import { useAppLock } from '#/ui/lock';
import { showSecureAlert } from '#/ui/modal';

/** Deletes the account, and with it what the phone keeps of its user. */
export function useDeletion() {
  const t = useT();
  const { token, user, logout } = useAuth();
  const { forgetAccount: forgetPin } = useAppLock();
  const { isBusy: isDeleting, make } = useChange();

  async function run() {
    // The question may have been left open until another user has signed in.
    if (!token || !user || isSessionOver(token)) return;
    const outcome = await make(deleteAccount(token, user.id));
    if (!outcome) return;
    if (outcome.end !== 'done') {
      showSecureAlert(t('account.something_went_wrong'), outcome.error.message);
      // The session has been ended from another phone.
      if (!isRefusal(outcome.error, 401)) return;
    }
    // Each of these runs even when the other fails.
    await Promise.allSettled([outcome.end === 'done' && forgetPin(user.id), logout(token)]);
  }

  const ask = () =>
    showSecureAlert(t('account.delete_your_account'), t('account.this_permanently_deletes_your_kestrava'), [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Delete account', style: 'destructive', onPress: run },
    ]);

  return { isDeleting, ask };
}
