import { ignoreFailure } from '#/inBackground';
import { showSecureAlert } from '#/ui/modal';
import { discardDraft } from '../client';

/** Asks before the listing is deleted for good, then loads what is left: the deletion may have come through unanswered. */
export function askToDiscard(token: string | null, reload: () => Promise<void>): void {
  const discard = async () => {
    const isGone = await discardDraft(token).then(
      () => true,
      (error) => {
        ignoreFailure(error);
        return false;
      },
    );
    if (!isGone) showSecureAlert('Could not discard', 'Something went wrong. Please try again.');
    await reload();
  };
  showSecureAlert(
    'Discard this listing?',
    'This deletes your listing and its photos for good. Your account stays, and you can start a new listing whenever you like.',
    [
      { text: 'Keep it', style: 'cancel' },
      { text: 'Discard', style: 'destructive', onPress: () => void discard() },
    ],
  );
}
